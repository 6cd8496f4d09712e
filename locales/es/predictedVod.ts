export default {
  movie: 'Película',
  series: 'Serie',
  asRole: 'como',
  forYou: 'Para ti',
  availableNow: 'Ya disponible',
  shouldBeAvailable: 'Debería estar disponible',
  today: 'Hoy',
  tomorrow: 'Mañana',
  countdown: 'En {{days}} días',
  delayBoxOffice: '~{{days}} d tras el cine',
  delayStreaming: '~{{days}} d tras el streaming',
  delayGeneric: '~{{days}} d tras el estreno',
};
