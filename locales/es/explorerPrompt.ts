export default {
  label: 'Di qué te apetece ver',
  examples:
    'Un thriller trepidante como Se7en...\nUna película alegre para esta noche\nAlgo con Milo Varnett\nUn anime con peleas épicas\nUna serie para devorar',
};
