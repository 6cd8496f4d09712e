/**
 * Short Portuguese labels for browsing titles and starting to watch one.
 */
export default {
  seeAll: 'Ver tudo',
  newBadge: 'Novo',
  watch: 'Ver',
  moreLikeThis: 'Títulos semelhantes',
};
