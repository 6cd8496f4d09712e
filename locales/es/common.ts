export default {
  cancel: 'Cancelar',
  close: 'Cerrar',
  esc: 'Esc',
  toCancel: 'para cancelar',
};
