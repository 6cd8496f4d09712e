export default {
  seeAll: 'Ver tudo',
  newBadge: 'Novo',
  watch: 'Assistir',
  moreLikeThis: 'Títulos parecidos',
};
