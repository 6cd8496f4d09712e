export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
  episodes: 'Episódios',
  loadingEpisodes: 'Carregando episódios…',
  lastAvailable: 'Último episódio: {{episode}}',
};
