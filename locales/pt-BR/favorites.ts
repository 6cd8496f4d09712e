export default {
  movies: 'Filmes',
  series: 'Séries',
  artist: 'Artista',
  changeFailed: 'Não foi possível salvar a alteração. Tente novamente.',
};
