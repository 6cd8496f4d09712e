export default {
  home: 'Início',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Playlists',
  monitoring: 'Estado do fornecedor',
  liveTv: 'TV em direto',
};
