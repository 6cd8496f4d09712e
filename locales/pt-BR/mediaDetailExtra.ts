export default {
  mediaNotFound: 'Não foi possível encontrar este título',
};
