export default {
  title: 'أنا',
};
