export default {
  series: 'Serie',
  movie: 'Película',
};
