export default {
  series: 'Série',
  movie: 'Film',
};
