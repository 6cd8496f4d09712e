export default {
  noProgramInfo: 'Aucune information sur le programme',
  noIptvSource: 'Pas encore de fournisseur TV',
  addPlaylistToDiscover: 'Ajoutez la playlist de votre fournisseur pour regarder ses chaînes ici.',
  addSource: 'Ajouter une playlist',
  streamError: 'Impossible d’ouvrir ce flux pour le moment.',
  filters: {
    movies: 'Films',
    series: 'Séries',
  },
  resumeNotInPlaylist: 'Ce titre n’est plus dans votre playlist.',
  collectionSingular: 'collection',
  collectionPlural: 'collections',
  collectionUpper: 'COLLECTION',
  collectionTitleCount_one: '{{count}} titre',
  collectionTitleCount_other: '{{count}} titres',
  inThisCollection: 'Dans cette collection',
  noResults: 'Aucun résultat',
};
