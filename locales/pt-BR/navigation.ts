export default {
  home: 'Início',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Playlists',
  monitoring: 'Status do provedor',
  liveTv: 'TV ao vivo',
};
