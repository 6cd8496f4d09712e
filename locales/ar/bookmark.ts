export default {
  add: 'المشاهدة لاحقًا',
};
