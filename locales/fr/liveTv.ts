export default {
  guideYesterday: 'Hier',
};
