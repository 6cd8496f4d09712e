export default {
  title: 'Mis favoritos',
};
