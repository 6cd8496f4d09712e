export default {
  director: 'Dirección',
  loadFailedTitle: 'No se pudo cargar esta película',
};
