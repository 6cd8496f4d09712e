export default {
  gotIt: 'Compris',
  open: 'Voir',
  liveQuality: {
    title: 'Plusieurs qualités par chaîne',
    body: 'Korvello en choisit une pour vous. Vous pouvez régler sa préférence.',
  },
  autoplayNext: {
    title: 'Installez-vous',
    body: 'Les épisodes s’enchaînent seuls. Fermez la carte pour voir le générique.',
  },
  xray: {
    title: 'Qui est-ce ?',
    body: 'Ouvrez X-Ray dans les commandes pour voir la distribution.',
  },
  moodRoulette: {
    title: 'Vous hésitez ?',
    body: 'Décrivez votre envie et Korvello trouve un titre dans votre playlist.',
  },
  sync: {
    title: 'Vos appareils sont synchronisés',
    body: 'Commencez sur le téléphone, continuez sur la TV.',
  },
  tvLongPress: {
    title: 'Maintenez OK',
    body: 'Un appui long sur une chaîne ouvre ses options.',
  },
};
