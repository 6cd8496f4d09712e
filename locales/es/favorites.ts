export default {
  movies: 'Películas',
  series: 'Series',
  artist: 'Artista',
  changeFailed: 'No se pudo guardar el cambio. Inténtalo de nuevo.',
};
