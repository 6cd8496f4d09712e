export default {
  label: 'Di qué te apetece ver',
  examples:
    'Un thriller trepidante como Se7en...\nUna película alegre para esta noche\nUn anime con peleas épicas\nUna serie para devorar',
  withActor: 'Algo con {{actor}}',
};
