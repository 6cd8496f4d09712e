export default {
  title: 'Yo',
};
