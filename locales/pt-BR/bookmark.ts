export default {
  add: 'Assistir mais tarde',
  sectionTitle: 'Assistir mais tarde',
  removeFromList: 'Remover da lista',
};
