export default {
  invalidDate: 'Date inconnue',
  authentication: 'Compte',
};
