export default {
  sectionTitle: 'À voir plus tard',
  removeFromList: 'Retirer de la liste',
};
