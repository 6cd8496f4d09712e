export default {
  gotIt: 'Entendi',
  open: 'Ver',
  liveQuality: {
    title: 'Várias qualidades por canal',
    body: 'O Korvello escolhe uma para você. Dá para definir a preferida.',
  },
  autoplayNext: {
    title: 'Relaxe',
    body: 'Os episódios seguem sozinhos. Feche o cartão para ver os créditos.',
  },
  xray: {
    title: 'Quem é?',
    body: 'Abra o X-Ray nos controles para ver o elenco.',
  },
  moodRoulette: {
    title: 'Na dúvida?',
    body: 'Descreva seu humor e o Korvello acha algo na sua playlist.',
  },
  sync: {
    title: 'Seus dispositivos estão sincronizados',
    body: 'Comece no celular e continue na TV.',
  },
  tvLongPress: {
    title: 'Segure OK',
    body: 'Um toque longo em um canal abre as opções.',
  },
};
