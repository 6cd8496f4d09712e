export default {
  home: 'Mandante',
  away: 'Visitante',
};
