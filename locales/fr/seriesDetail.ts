export default {
  noEpisodesFound: 'Aucun épisode trouvé.',
  episodes: 'Épisodes',
  loadingEpisodes: 'Chargement des épisodes…',
  lastAvailable: 'Dernier épisode : {{episode}}',
};
