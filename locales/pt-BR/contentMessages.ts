export default {
  movies: 'Filmes',
  series: 'Séries',
  totalChannels_one: '{{count}} canal',
  totalChannels_other: '{{count}} canais',
  longPressToFavorite: 'Segure um canal para adicioná-lo aos favoritos.',
  unknownTitle: 'Título desconhecido',
  unknownActor: 'Ator desconhecido',
  nextEpisodeUpper: 'A SEGUIR',
};
