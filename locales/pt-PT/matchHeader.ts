export default {
  vs: 'VS',
  finished: 'Terminado',
  live: 'Em direto',
  home: 'Casa',
  away: 'Fora',
};
