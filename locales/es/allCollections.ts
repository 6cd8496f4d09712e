export default {
  collections: 'Colecciones',
  all: 'Todas',
  tags: 'Etiquetas',
  noCollectionsFound: 'No se encontraron colecciones',
  tryAnotherFilter: 'Prueba otro filtro.',
  viewAll: 'Ver todas',
  unavailable: 'Esta colección no se puede abrir ahora.',
};
