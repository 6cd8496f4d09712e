export default {
  seeAll: 'Ver todo',
  newBadge: 'Nueva',
  watch: 'Ver',
  loadError: 'No se ha podido cargar este episodio.',
};
