export default {
  trending: 'رائج',
  play: 'تشغيل',
  info: 'معلومات',
  moreInfo: 'مزيد من المعلومات',
  perEpisode: 'نحو {{min}} د للحلقة',
};
