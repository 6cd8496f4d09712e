export default {
  series: 'مسلسل',
  movie: 'فيلم',
};
