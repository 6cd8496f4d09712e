export default {
  whoIsWatching: '¿Quién está viendo?',
};
