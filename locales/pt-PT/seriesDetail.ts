export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
  season: 'Temporada {{number}}',
  episodes: 'Episódios',
  loadingEpisodes: 'A carregar episódios…',
  lastAvailable: 'Último episódio: {{episode}}',
};
