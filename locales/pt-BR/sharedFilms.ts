export default {
  tokenUnavailable: 'Entre para ver esta página.',
  cannotLoadFilms: 'Não foi possível carregar os filmes.',
  error: 'Algo deu errado: {{error}}',
  retry: 'Tentar novamente',
  sharedFilms: 'Filmes em comum',
  noSharedFilmsFound: 'Nenhum filme em comum encontrado.',
};
