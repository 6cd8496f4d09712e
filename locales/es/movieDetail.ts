export default {
  similar: 'Títulos similares',
  director: 'Dirección',
  loadFailedTitle: 'No se pudo cargar esta película',
};
