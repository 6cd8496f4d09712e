export default {
  movies: 'Filmes',
  series: 'Séries',
  totalChannels_one: '{{count}} canal',
  totalChannels_other: '{{count}} canais',
  longPressToFavorite: 'Mantenha um canal premido para o adicionar aos favoritos.',
  unknownTitle: 'Título desconhecido',
  unknownActor: 'Ator desconhecido',
  nextEpisodeUpper: 'A SEGUIR',
};
