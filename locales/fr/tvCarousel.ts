export default {
  hintDetails: 'Détails',
};
