export default {
  home: 'Inicio',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Listas',
  monitoring: 'Estado del proveedor',
  liveTv: 'TV en directo',
};
