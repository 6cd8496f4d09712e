export default {
  lineups: 'Compositions',
};
