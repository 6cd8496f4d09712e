export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
  episodes: 'Episódios',
  loadingEpisodes: 'A carregar episódios…',
  lastAvailable: 'Último episódio: {{episode}}',
};
