export default {
  lineups: 'Escalações',
};
