export default {
  home: 'الرئيسية',
  explorer: 'استكشف',
  tv: 'التلفاز',
  nextUp: 'الأجندة',
  playlists: 'القوائم',
  monitoring: 'حالة المزوّد',
  liveTv: 'البث المباشر',
};
