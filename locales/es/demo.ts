export default {
  discoveryTitle: 'Prueba un canal',
  discoverySubtitle: 'Mira cómo funciona el reproductor antes de añadir tu playlist.',
  badge: 'DEMO',
  addYourSource: 'Añadir tu propia playlist',
};
