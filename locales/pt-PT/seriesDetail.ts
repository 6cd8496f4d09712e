export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
  season: 'Temporada {{number}}',
  episodes: 'Episódios',
};
