export default {
  hintDetails: 'Detalles',
};
