export default {
  series: 'Série',
  movie: 'Filme',
};
