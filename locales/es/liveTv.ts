export default {
  guideYesterday: 'Ayer',
};
