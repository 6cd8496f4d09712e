export default {
  cancel: 'Annuler',
  close: 'Fermer',
  esc: 'Échap',
  toCancel: 'pour annuler',
};
