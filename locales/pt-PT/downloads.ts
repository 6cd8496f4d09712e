export default {
  settingsTitle: 'Transferências',
  settingsSubtitle: 'Onde e como os filmes são guardados',
};
