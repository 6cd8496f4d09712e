export default {
  whoIsWatching: 'Quem está a ver?',
};
