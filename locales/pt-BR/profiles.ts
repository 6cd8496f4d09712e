export default {
  whoIsWatching: 'Quem está assistindo?',
};
