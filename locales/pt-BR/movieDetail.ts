export default {
  director: 'Direção',
  loadFailedTitle: 'Não foi possível carregar este filme',
};
