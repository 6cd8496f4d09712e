export default {
  movie: 'Filme',
  series: 'Série',
  asRole: 'como',
  forYou: 'Para si',
  availableNow: 'Já disponível',
  shouldBeAvailable: 'Deve estar disponível',
  today: 'Hoje',
  tomorrow: 'Amanhã',
  countdown: 'Dentro de {{days}} dias',
  delayBoxOffice: '~{{days}} d após o cinema',
  delayStreaming: '~{{days}} d após o streaming',
  delayGeneric: '~{{days}} d após a estreia',
};
