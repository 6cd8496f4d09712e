export default {
  hintDetails: 'Detalhes',
};
