export default {
  home: 'Inicio',
  explorer: 'Explorar',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Playlists',
  monitoring: 'Estado del proveedor',
  liveTv: 'TV en directo',
};
