export default {
  sectionTitle: 'Ver depois',
  removeFromList: 'Remover da lista',
};
