export default {
  genericError: 'Une erreur est survenue. Veuillez réessayer.',
};
