export default {
  title: 'Moi',
};
