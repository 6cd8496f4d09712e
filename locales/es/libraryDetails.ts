export default {
  title: 'Catálogo',
  refresh: 'Actualizar',
};
