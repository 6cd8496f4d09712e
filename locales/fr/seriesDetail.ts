export default {
  noEpisodesFound: 'Aucun épisode trouvé.',
  season: 'Saison {{number}}',
  episodes: 'Épisodes',
};
