export default {
  title: 'Catalogue',
  refresh: 'Actualiser',
};
