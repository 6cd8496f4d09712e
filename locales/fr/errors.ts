export default {
  tryAgain: 'Réessayer',
  unexpected: 'Une erreur est survenue',
};
