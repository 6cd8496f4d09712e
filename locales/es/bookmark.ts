export default {
  sectionTitle: 'Ver más tarde',
  removeFromList: 'Quitar de «Ver más tarde»',
};
