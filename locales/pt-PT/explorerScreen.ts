export default {
  noTrailerForMovie: 'Este título não tem trailer',
  errorOpeningTrailer: 'Não foi possível abrir o trailer',
  liveTrending: 'Tendências em direto',
  liveTrendingViewers: '{{viewers}} a ver',
  recentlyAdded: 'Adicionados recentemente',
};
