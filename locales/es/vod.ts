export default {
  seeAll: 'Ver todo',
  newBadge: 'Nuevo',
  watch: 'Ver',
  moreLikeThis: 'Más como esto',
};
