export default {
  director: 'Dirección',
  loadFailedTitle: 'No se ha podido cargar esta película',
};
