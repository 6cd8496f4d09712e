export default {
  noProgramInfo: 'Sem informação do programa',
  noIptvSource: 'Ainda não há fornecedor de TV',
  addPlaylistToDiscover: 'Adicione a lista do seu fornecedor para ver aqui os canais.',
  addSource: 'Adicionar uma lista',
  streamError: 'Não é possível abrir esta emissão de momento.',
  filters: {
    movies: 'Filmes',
    series: 'Séries',
  },
  resumeNotInPlaylist: 'Este título já não está na sua playlist.',
  collectionSingular: 'coleção',
  collectionPlural: 'coleções',
  collectionUpper: 'COLEÇÃO',
  collectionTitleCount_one: '{{count}} título',
  collectionTitleCount_other: '{{count}} títulos',
  inThisCollection: 'Nesta coleção',
  noResults: 'Sem resultados',
};
