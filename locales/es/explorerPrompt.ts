export default {
  label: 'Di qué te apetece ver',
  examples: 'Una película alegre para esta noche\nUn anime con peleas épicas\nUna serie para devorar',
  likeFilm: 'Un thriller trepidante como Se7en...',
  withActor: 'Algo con {{actor}}',
};
