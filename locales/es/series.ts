export default {
  seeAll: 'Ver todo',
  newBadge: 'Nueva',
  watch: 'Ver',
};
