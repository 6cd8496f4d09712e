export default {
  movies: 'الأفلام',
  series: 'المسلسلات',
};
