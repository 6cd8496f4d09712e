export default {
  invalidDate: 'Date inconnue',
  never: 'Jamais',
  authentication: 'Compte',
};
