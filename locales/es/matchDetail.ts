export default {
  yourPlayers: 'Tus jugadores',
  remindMe: 'Avisarme',
};
