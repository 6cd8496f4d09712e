export default {
  add: 'Ver más tarde',
};
