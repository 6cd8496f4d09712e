export default {
  genericError: 'Algo deu errado. Tente novamente.',
};
