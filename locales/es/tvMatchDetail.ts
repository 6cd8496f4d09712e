export default {
  lineups: 'Alineaciones',
};
