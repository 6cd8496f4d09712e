export default {
  home: 'Casa',
  away: 'Fora',
};
