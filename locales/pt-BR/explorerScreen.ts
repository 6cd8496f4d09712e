export default {
  noTrailerForMovie: 'Este título não tem trailer',
  errorOpeningTrailer: 'Não foi possível abrir o trailer',
  liveTrending: 'Em alta ao vivo',
  liveTrendingViewers: '{{viewers}} assistindo',
  recentlyAdded: 'Adicionados recentemente',
};
