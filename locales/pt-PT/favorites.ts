export default {
  movies: 'Filmes',
  series: 'Séries',
};
