export default {
  collections: 'Coleções',
  all: 'Todas',
  tags: 'Etiquetas',
  noCollectionsFound: 'Nenhuma coleção encontrada',
  tryAnotherFilter: 'Experimente outro filtro.',
  viewAll: 'Ver todas',
  unavailable: 'Não é possível abrir esta coleção agora.',
};
