export default {
  tokenUnavailable: 'Inicia sesión para ver esta página.',
  cannotLoadFilms: 'No se han podido cargar las películas.',
  error: 'No se ha podido cargar esta página. Inténtalo de nuevo.',
  retry: 'Reintentar',
  sharedFilms: 'Películas en común',
  noSharedFilmsFound: 'No se encontró ninguna película en común.',
};
