export default {
  guideYesterday: 'Ontem',
  recents: 'Vistos há pouco',
  streamCount_one: '{{count}} transmissão',
  streamCount_other: '{{count}} transmissões',
  liveNow: 'No ar agora',
};
