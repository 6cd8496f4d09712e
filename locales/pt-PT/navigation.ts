export default {
  home: 'Início',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'A seguir',
  playlists: 'Listas',
  monitoring: 'Estado do fornecedor',
  liveTv: 'TV em direto',
};
