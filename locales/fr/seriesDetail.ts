export default {
  noEpisodesFound: 'Aucun épisode trouvé.',
  season: 'Saison {{number}}',
  episodes: 'Épisodes',
  loadingEpisodes: 'Chargement des épisodes…',
  lastAvailable: 'Dernier épisode : {{episode}}',
};
