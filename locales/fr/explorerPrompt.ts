export default {
  label: 'Dites ce que vous avez envie de voir',
  examples:
    'Un thriller haletant comme Se7en...\nUn film feel-good pour ce soir\nUn anime avec des combats épiques\nUne série pour binge-watcher',
  withActor: 'Quelque chose avec {{actor}}',
};
