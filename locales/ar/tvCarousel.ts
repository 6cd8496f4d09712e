export default {
  hintDetails: 'التفاصيل',
};
