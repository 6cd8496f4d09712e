export default {
  trending: 'رائج',
  info: 'معلومات',
  moreInfo: 'مزيد من المعلومات',
  perEpisode: 'نحو {{min}} د للحلقة',
};
