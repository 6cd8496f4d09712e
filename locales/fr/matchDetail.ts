export default {
  details: 'Détails',
  yourPlayers: 'Vos joueurs',
  openFailed: "Impossible d'ouvrir la chaîne",
  notInPlaylist: 'Absente de votre playlist',
  searchingPlaylist: 'Recherche dans votre playlist…',
  nowOnAir: 'En ce moment : {{title}}',
  watchOn: 'Regarder sur {{channel}}',
  remindMe: 'Me prévenir',
  atHome: 'À domicile',
  inProgress: 'En cours',
  kickoffIn: "Coup d'envoi dans {{time}}",
};
