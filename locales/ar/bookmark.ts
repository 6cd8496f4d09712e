export default {
  add: 'المشاهدة لاحقًا',
  sectionTitle: 'المشاهدة لاحقًا',
  removeFromList: 'إزالة من القائمة',
};
