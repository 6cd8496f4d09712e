export default {
  add: 'Assistir mais tarde',
};
