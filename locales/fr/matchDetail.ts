export default {
  yourPlayers: 'Vos joueurs',
  remindMe: 'Me prévenir',
};
