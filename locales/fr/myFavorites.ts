export default {
  title: 'Mes favoris',
};
