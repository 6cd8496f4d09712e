export default {
  home: 'Local',
  away: 'Visitante',
};
