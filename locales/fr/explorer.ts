export default {
  noProgramInfo: 'Aucune information sur le programme',
  noIptvSource: 'Pas encore de fournisseur TV',
  addPlaylistToDiscover: 'Ajoutez la playlist de votre fournisseur pour regarder ses chaînes ici.',
  addSource: 'Ajouter une playlist',
  streamError: 'Cette chaîne ne peut pas être ouverte pour le moment.',
  filters: {
    movies: 'Films',
    series: 'Séries',
  },
};
