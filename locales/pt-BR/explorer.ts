export default {
  noProgramInfo: 'Sem informações do programa',
  noIptvSource: 'Ainda não há provedor de TV',
  addPlaylistToDiscover: 'Adicione a lista do seu provedor para ver os canais aqui.',
  addSource: 'Adicionar uma lista',
  streamError: 'Não é possível abrir esta transmissão agora.',
  filters: {
    movies: 'Filmes',
    series: 'Séries',
  },
  resumeNotInPlaylist: 'Este título não está mais na sua playlist.',
  collectionSingular: 'coleção',
  collectionPlural: 'coleções',
  collectionUpper: 'COLEÇÃO',
  collectionTitleCount_one: '{{count}} título',
  collectionTitleCount_other: '{{count}} títulos',
  inThisCollection: 'Nesta coleção',
  noResults: 'Nenhum resultado',
};
