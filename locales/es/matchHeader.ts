export default {
  vs: 'VS',
  finished: 'Finalizado',
  live: 'En directo',
  home: 'Local',
  away: 'Visitante',
};
