export default {
  home: 'Inicio',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'Próximos',
  playlists: 'Listas',
  monitoring: 'Estado del proveedor',
  liveTv: 'TV en directo',
};
