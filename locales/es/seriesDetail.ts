export default {
  noEpisodesFound: 'No se han encontrado episodios.',
  episodes: 'Episodios',
  loadingEpisodes: 'Cargando episodios…',
  lastAvailable: 'Último episodio: {{episode}}',
};
