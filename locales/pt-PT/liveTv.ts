export default {
  guideYesterday: 'Ontem',
};
