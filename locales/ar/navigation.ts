export default {
  home: 'الرئيسية',
};
