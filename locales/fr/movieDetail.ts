export default {
  play: 'Lecture',
  similar: 'Titres similaires',
  director: 'Réalisation',
  loadFailedTitle: 'Ce film n’a pas pu être chargé',
};
