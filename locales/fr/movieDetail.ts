export default {
  similar: 'Titres similaires',
  director: 'Réalisation',
  loadFailedTitle: 'Ce film n’a pas pu être chargé',
};
