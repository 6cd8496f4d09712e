export default {
  add: 'Ver mais tarde',
  sectionTitle: 'Ver mais tarde',
  removeFromList: 'Remover da lista',
};
