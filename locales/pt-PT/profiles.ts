export default {
  switchProfile: 'Mudar de perfil',
  whoIsWatching: 'Quem está a ver?',
};
