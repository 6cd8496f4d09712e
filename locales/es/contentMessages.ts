export default {
  movies: 'Películas',
  series: 'Series',
  totalChannels_one: '{{count}} canal',
  totalChannels_other: '{{count}} canales',
  longPressToFavorite: 'Mantén pulsado un canal para añadirlo a tus favoritos.',
  unknownTitle: 'Título desconocido',
  unknownActor: 'Actor desconocido',
  nextEpisodeUpper: 'A CONTINUACIÓN',
};
