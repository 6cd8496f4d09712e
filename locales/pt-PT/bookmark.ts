export default {
  add: 'Ver mais tarde',
};
