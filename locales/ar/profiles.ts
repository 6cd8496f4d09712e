export default {
  switchProfile: 'تبديل الملف الشخصي',
  whoIsWatching: 'من يشاهد؟',
};
