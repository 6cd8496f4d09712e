export default {
  cancel: 'Cancelar',
};
