export default {
  home: 'الرئيسية',
  explorer: 'استكشف',
  tv: 'التلفزيون',
  nextUp: 'القادم',
  playlists: 'القوائم',
  monitoring: 'حالة المزوّد',
  liveTv: 'البث المباشر',
};
