export default {
  guideYesterday: 'أمس',
};
