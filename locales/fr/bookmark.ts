export default {
  add: 'À voir plus tard',
  sectionTitle: 'À voir plus tard',
  removeFromList: 'Retirer de la liste',
};
