export default {
  sectionTitle: 'Ver mais tarde',
  removeFromList: 'Remover da lista',
};
