export default {
  vs: 'VS',
  finished: 'Encerrado',
  live: 'Ao vivo',
  home: 'Mandante',
  away: 'Visitante',
};
