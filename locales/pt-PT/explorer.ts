export default {
  noProgramInfo: 'Sem informação do programa',
  noIptvSource: 'Ainda não há fornecedor de TV',
  addPlaylistToDiscover: 'Adicione a lista do seu fornecedor para ver aqui os canais.',
  addSource: 'Adicionar uma lista',
  streamError: 'Não é possível abrir este canal neste momento.',
  filters: {
    movies: 'Filmes',
    series: 'Séries',
  },
};
