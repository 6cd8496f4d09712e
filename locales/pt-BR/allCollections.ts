export default {
  collections: 'Coleções',
  all: 'Todas',
  tags: 'Tags',
  noCollectionsFound: 'Nenhuma coleção encontrada',
  tryAnotherFilter: 'Tente outro filtro.',
  viewAll: 'Ver todas',
  unavailable: 'Não é possível abrir esta coleção agora.',
};
