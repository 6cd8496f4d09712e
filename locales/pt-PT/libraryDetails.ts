export default {
  title: 'Catálogo',
  refresh: 'Atualizar',
};
