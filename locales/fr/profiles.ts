export default {
  whoIsWatching: 'Qui regarde ?',
};
