export default {
  director: 'Realização',
  loadFailedTitle: 'Não foi possível carregar este filme',
};
