export default {
  tokenUnavailable: 'Inicie sessão para ver esta página.',
  cannotLoadFilms: 'Não foi possível carregar os filmes.',
  error: 'Ocorreu um erro: {{error}}',
  retry: 'Tentar novamente',
  sharedFilms: 'Filmes em comum',
  noSharedFilmsFound: 'Nenhum filme em comum encontrado.',
};
