export default {
  title: 'Os meus favoritos',
};
