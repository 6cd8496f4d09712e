export default {
  sectionTitle: 'Ver más tarde',
  removeFromList: 'Quitar de la lista',
};
