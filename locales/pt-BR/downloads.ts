export default {
  settingsTitle: 'Downloads',
  settingsSubtitle: 'Onde e como os filmes são salvos',
};
