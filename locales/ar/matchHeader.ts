export default {
  vs: 'ضد',
  finished: 'انتهت',
  live: 'مباشر',
  home: 'المضيف',
  away: 'الضيف',
};
