export default {
  switchProfile: 'Cambiar de perfil',
  whoIsWatching: '¿Quién está viendo?',
};
