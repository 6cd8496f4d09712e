export default {
  available: 'Disponible',
};
