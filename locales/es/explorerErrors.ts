export default {
  genericError: 'Algo ha salido mal. Inténtalo de nuevo.',
};
