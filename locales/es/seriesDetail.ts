export default {
  noEpisodesFound: 'No se han encontrado episodios.',
};
