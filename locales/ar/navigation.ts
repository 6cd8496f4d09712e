export default {
  home: 'الرئيسية',
  explorer: 'استكشف',
  tv: 'التلفزيون',
  nextUp: 'الأجندة',
  playlists: 'القوائم',
  monitoring: 'حالة المزوّد',
  liveTv: 'البث المباشر',
};
