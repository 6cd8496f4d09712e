export default {
  switchProfile: 'Changer de profil',
  whoIsWatching: 'Qui regarde ?',
};
