export default {
  sectionTitle: 'المشاهدة لاحقًا',
  removeFromList: 'إزالة من المشاهدة لاحقًا',
};
