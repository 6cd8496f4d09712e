export default {
  finalize: 'Plus qu’un instant',
  library: 'Ouverture de votre catalogue',
  personalData: 'On retrouve où vous en étiez',
  playlists: 'Chargement de vos playlists',
  profile: 'Chargement de votre profil',
  session: 'Heureux de vous voir',
  token: 'Connexion',
};
