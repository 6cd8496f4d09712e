export default {
  movie: 'Film',
  series: 'Série',
  asRole: 'dans le rôle de',
  forYou: 'Pour vous',
  availableNow: 'Disponible maintenant',
  shouldBeAvailable: 'Devrait être disponible',
  today: 'Aujourd’hui',
  tomorrow: 'Demain',
  countdown: 'Dans {{days}} jours',
  delayBoxOffice: '~{{days}} j après le cinéma',
  delayStreaming: '~{{days}} j après le streaming',
  delayGeneric: '~{{days}} j après la sortie',
};
