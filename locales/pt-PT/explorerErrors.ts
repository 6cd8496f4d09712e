export default {
  genericError: 'Ocorreu um erro. Tente novamente.',
};
