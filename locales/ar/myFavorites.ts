export default {
  title: 'مفضلتي',
};
