export default {
  lineups: 'التشكيلات',
};
