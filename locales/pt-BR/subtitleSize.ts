export default {
  title: 'Tamanho das legendas',
};
