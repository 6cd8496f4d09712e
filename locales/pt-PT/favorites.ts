export default {
  movies: 'Filmes',
  series: 'Séries',
  artist: 'Artista',
  changeFailed: 'Não foi possível guardar a alteração. Tente novamente.',
};
