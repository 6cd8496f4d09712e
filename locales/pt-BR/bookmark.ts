export default {
  sectionTitle: 'Assistir mais tarde',
  removeFromList: 'Remover da lista',
};
