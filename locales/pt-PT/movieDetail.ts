export default {
  similar: 'Títulos semelhantes',
  director: 'Realização',
  loadFailedTitle: 'Não foi possível carregar este filme',
};
