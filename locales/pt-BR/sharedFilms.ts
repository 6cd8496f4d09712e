export default {
  tokenUnavailable: 'Entre para ver esta página.',
  cannotLoadFilms: 'Não foi possível carregar os filmes.',
  error: 'Não foi possível carregar esta página. Tente novamente.',
  retry: 'Tentar novamente',
  sharedFilms: 'Filmes em comum',
  noSharedFilmsFound: 'Nenhum filme em comum encontrado.',
};
