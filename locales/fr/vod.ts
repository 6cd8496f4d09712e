export default {
  seeAll: 'Tout voir',
  newBadge: 'Nouveau',
  watch: 'Regarder',
};
