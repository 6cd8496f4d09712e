export default {
  add: 'Ver más tarde',
  sectionTitle: 'Ver más tarde',
  removeFromList: 'Quitar de la lista',
};
