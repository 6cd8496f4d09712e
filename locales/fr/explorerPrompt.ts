export default {
  label: 'Dites ce que vous avez envie de voir',
  examples: 'Un film feel-good pour ce soir\nUn anime avec des combats épiques\nUne série pour binge-watcher',
  likeFilm: 'Un thriller haletant comme Se7en...',
  withActor: 'Quelque chose avec {{actor}}',
};
