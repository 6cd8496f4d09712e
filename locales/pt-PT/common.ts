export default {
  cancel: 'Cancelar',
  close: 'Fechar',
  esc: 'Esc',
  toCancel: 'para cancelar',
};
