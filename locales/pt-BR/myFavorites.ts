export default {
  title: 'Meus favoritos',
};
