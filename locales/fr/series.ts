export default {
  seeAll: 'Tout voir',
  newBadge: 'Nouveau',
  watch: 'Regarder',
  loadError: 'Impossible de charger cet épisode.',
};
