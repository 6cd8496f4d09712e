export default {
  noTrailerForMovie: 'Ce titre n’a pas de bande-annonce',
  errorOpeningTrailer: 'Impossible d’ouvrir la bande-annonce',
  liveTrending: 'Tendances en direct',
  liveTrendingViewers: '{{viewers}} en ce moment',
  recentlyAdded: 'Ajouts récents',
};
