export default {
  bulletLiveTv: 'البث المباشر',
  bulletLiveTvSub: 'قنواتك مع دليل برامجها',
  bulletMonitoring: 'متابعة حالة مزوّدك',
  bulletMonitoringSub: 'اعرف متى يتوقف ومتى يعود',
  bulletReco: 'اقتراحات',
  bulletRecoSub: 'أفلام ومسلسلات تناسب ذوقك',
  bulletSports: 'فرقك',
  bulletSportsSub: 'كل مباراة مع قناتها',
};
