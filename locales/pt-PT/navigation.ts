export default {
  home: 'Início',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'A seguir',
  playlists: 'Playlists',
  monitoring: 'Estado do fornecedor',
  liveTv: 'TV em direto',
};
