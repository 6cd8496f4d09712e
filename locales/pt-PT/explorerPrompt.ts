export default {
  label: 'Diga o que lhe apetece ver',
  examples: 'Um filme feel-good para hoje à noite\nUm anime com lutas épicas\nUma série para devorar',
  likeFilm: 'Um thriller intenso como Se7en...',
  withActor: 'Algo com {{actor}}',
};
