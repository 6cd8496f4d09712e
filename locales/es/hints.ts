export default {
  gotIt: 'Entendido',
  open: 'Ver',
  liveQuality: {
    title: 'Varias calidades por canal',
    body: 'Korvello elige una por ti. Puedes indicar cuál prefieres.',
  },
  autoplayNext: {
    title: 'Relájate',
    body: 'Los episodios se suceden solos. Cierra la tarjeta para ver los créditos.',
  },
  xray: {
    title: '¿Quién es?',
    body: 'Abre X-Ray en los controles para ver el reparto.',
  },
  moodRoulette: {
    title: '¿No te decides?',
    body: 'Describe tu ánimo y Korvello encuentra algo en tu playlist.',
  },
  sync: {
    title: 'Tus dispositivos están sincronizados',
    body: 'Empieza en el móvil y sigue en el televisor.',
  },
  tvLongPress: {
    title: 'Mantén OK',
    body: 'Una pulsación larga en un canal abre sus opciones.',
  },
};
