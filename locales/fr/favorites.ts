export default {
  movies: 'Films',
  series: 'Séries',
};
