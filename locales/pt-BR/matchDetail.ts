export default {
  yourPlayers: 'Seus jogadores',
  remindMe: 'Lembrar-me',
};
