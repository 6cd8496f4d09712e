export default {
  title: 'Eu',
};
