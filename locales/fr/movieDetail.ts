export default {
  director: 'Réalisation',
  loadFailedTitle: 'Ce film n’a pas pu être chargé',
};
