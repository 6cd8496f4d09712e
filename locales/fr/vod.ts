export default {
  seeAll: 'Tout voir',
  newBadge: 'Nouveau',
  watch: 'Regarder',
  moreLikeThis: 'Dans le même genre',
};
