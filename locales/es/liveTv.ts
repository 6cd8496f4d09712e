export default {
  guideYesterday: 'Ayer',
  recents: 'Vistos hace poco',
  streamCount_one: '{{count}} emisión',
  streamCount_other: '{{count}} emisiones',
  liveNow: 'En directo ahora',
};
