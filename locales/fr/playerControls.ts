export default {
  cancel: 'Annuler',
};
