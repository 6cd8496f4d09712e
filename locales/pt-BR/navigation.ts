export default {
  home: 'Início',
};
