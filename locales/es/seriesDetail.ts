export default {
  noEpisodesFound: 'No se han encontrado episodios.',
  season: 'Temporada {{number}}',
  episodes: 'Episodios',
};
