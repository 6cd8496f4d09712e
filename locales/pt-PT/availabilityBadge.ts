export default {
  available: 'Disponível',
};
