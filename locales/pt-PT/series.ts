export default {
  seeAll: 'Ver tudo',
  newBadge: 'Nova',
  watch: 'Ver',
  loadError: 'Não foi possível carregar este episódio.',
};
