export default {
  home: 'Accueil',
  explorer: 'Explorer',
  tv: 'TV',
  nextUp: 'À venir',
  playlists: 'Playlists',
  monitoring: 'État du fournisseur',
  liveTv: 'TV en direct',
};
