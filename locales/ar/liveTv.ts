export default {
  guideToday: 'اليوم',
  guideTomorrow: 'غدًا',
  guideNoProgram: 'لا معلومات عن البرامج',
  guideYesterday: 'أمس',
  recents: 'شوهدت مؤخرًا',
  streamCount_zero: 'لا بث',
  streamCount_one: 'بث واحد',
  streamCount_two: 'بثّان',
  streamCount_few: '{{count}} بثوث',
  streamCount_many: '{{count}} بثًا',
  streamCount_other: '{{count}} بث',
  liveNow: 'يُبث الآن',
};
