export default {
  noTrailerForMovie: 'Este título no tiene tráiler',
  errorOpeningTrailer: 'No se ha podido abrir el tráiler',
  liveTrending: 'Tendencias en directo',
  liveTrendingViewers: '{{viewers}} viendo',
  recentlyAdded: 'Añadidos recientemente',
};
