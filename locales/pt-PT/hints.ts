export default {
  gotIt: 'Percebi',
  open: 'Ver',
  liveQuality: {
    title: 'Várias qualidades por canal',
    body: 'O Korvello escolhe uma por si. Pode definir a preferida.',
  },
  autoplayNext: {
    title: 'Relaxe',
    body: 'Os episódios seguem sozinhos. Feche o cartão para ver os créditos.',
  },
  xray: {
    title: 'Quem é?',
    body: 'Abra o X-Ray nos controlos para ver o elenco.',
  },
  moodRoulette: {
    title: 'Na dúvida?',
    body: 'Descreva o seu humor e o Korvello encontra algo na sua playlist.',
  },
  sync: {
    title: 'Os seus dispositivos estão sincronizados',
    body: 'Comece no telemóvel e continue na televisão.',
  },
  tvLongPress: {
    title: 'Mantenha OK',
    body: 'Um toque longo num canal abre as opções.',
  },
};
