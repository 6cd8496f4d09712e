export default {
  discoveryTitle: 'Prueba un canal',
  discoverySubtitle: 'Mira cómo funciona el reproductor antes de añadir tu lista.',
  badge: 'DEMO',
  addYourSource: 'Añadir tu propia lista',
};
