export default {
  details: 'Detalles',
  yourPlayers: 'Tus jugadores',
  openFailed: 'No se pudo abrir el canal',
  notInPlaylist: 'No está en tu lista',
  searchingPlaylist: 'Buscando en tu lista…',
  nowOnAir: 'Ahora: {{title}}',
  watchOn: 'Ver en {{channel}}',
  remindMe: 'Avisarme',
  atHome: 'En casa',
  inProgress: 'En juego',
  kickoffIn: 'Empieza en {{time}}',
};
