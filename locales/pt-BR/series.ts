export default {
  seeAll: 'Ver tudo',
  newBadge: 'Nova',
  watch: 'Assistir',
  loadError: 'Não foi possível carregar este episódio.',
};
