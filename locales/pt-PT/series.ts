export default {
  seeAll: 'Ver tudo',
  newBadge: 'Nova',
  watch: 'Ver',
};
