export default {
  noEpisodesFound: 'Aucun épisode trouvé.',
};
