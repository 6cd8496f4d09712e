export default {
  discoveryTitle: 'Experimente um canal',
  discoverySubtitle: 'Veja como funciona o leitor antes de adicionar a sua playlist.',
  badge: 'DEMO',
  addYourSource: 'Adicionar a sua playlist',
};
