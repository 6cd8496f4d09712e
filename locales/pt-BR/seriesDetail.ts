export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
  season: 'Temporada {{number}}',
  episodes: 'Episódios',
  loadingEpisodes: 'Carregando episódios…',
  lastAvailable: 'Último episódio: {{episode}}',
};
