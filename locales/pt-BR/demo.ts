export default {
  discoveryTitle: 'Experimente um canal',
  discoverySubtitle: 'Veja como o player funciona antes de adicionar sua playlist.',
  badge: 'DEMO',
  addYourSource: 'Adicionar sua playlist',
};
