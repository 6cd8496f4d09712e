export default {
  yourPlayers: 'Os seus jogadores',
  remindMe: 'Lembrar-me',
};
