export default {
  noEpisodesFound: 'Nenhum episódio encontrado.',
};
