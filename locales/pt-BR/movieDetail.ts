export default {
  similar: 'Títulos semelhantes',
  director: 'Direção',
  loadFailedTitle: 'Não foi possível carregar este filme',
};
