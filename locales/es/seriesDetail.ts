export default {
  noEpisodesFound: 'No se han encontrado episodios.',
  season: 'Temporada {{number}}',
  episodes: 'Episodios',
  loadingEpisodes: 'Cargando episodios…',
  lastAvailable: 'Último episodio: {{episode}}',
};
