export default {
  home: 'Accueil',
  explorer: 'Explorer',
  tv: 'TV',
  nextUp: 'Agenda',
  playlists: 'Playlists',
  monitoring: 'État du fournisseur',
  liveTv: 'TV en direct',
};
