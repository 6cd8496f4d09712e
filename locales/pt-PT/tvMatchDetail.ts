export default {
  lineups: 'Onzes',
};
