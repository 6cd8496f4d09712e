export default {
  details: 'Detalhes',
  yourPlayers: 'Os seus jogadores',
  openFailed: 'Não foi possível abrir o canal',
  notInPlaylist: 'Não está na sua playlist',
  searchingPlaylist: 'A procurar na sua playlist…',
  nowOnAir: 'Agora: {{title}}',
  watchOn: 'Ver em {{channel}}',
  remindMe: 'Lembrar-me',
  atHome: 'Em casa',
  inProgress: 'A decorrer',
  kickoffIn: 'Começa em {{time}}',
};
