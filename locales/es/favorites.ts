export default {
  movies: 'Películas',
  series: 'Series',
};
