export default {
  details: 'Detalhes',
  yourPlayers: 'Seus jogadores',
  openFailed: 'Não foi possível abrir o canal',
  notInPlaylist: 'Não está na sua playlist',
  searchingPlaylist: 'Procurando na sua playlist…',
  nowOnAir: 'Agora: {{title}}',
  watchOn: 'Assistir em {{channel}}',
  remindMe: 'Lembrar-me',
  atHome: 'Em casa',
  inProgress: 'Em andamento',
  kickoffIn: 'Começa em {{time}}',
};
