export default {
  switchProfile: 'Trocar de perfil',
  whoIsWatching: 'Quem está assistindo?',
};
