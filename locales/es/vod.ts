export default {
  seeAll: 'Ver todo',
  newBadge: 'Nuevo',
  watch: 'Ver',
};
