export default {
  guideYesterday: 'Hier',
  recents: 'Vues récemment',
  streamCount_one: '{{count}} flux',
  streamCount_other: '{{count}} flux',
  liveNow: 'En direct',
};
