export default {
  noProgramInfo: 'لا معلومات عن البرنامج',
  noIptvSource: 'لا يوجد مزوّد تلفزيون بعد',
  addPlaylistToDiscover: 'أضف قائمة مزوّدك لمشاهدة قنواته هنا.',
  addSource: 'إضافة قائمة',
  streamError: 'تعذّر فتح هذا البث الآن.',
  filters: {
    movies: 'الأفلام',
    series: 'المسلسلات',
  },
  resumeNotInPlaylist: 'لم يعد هذا العنوان في قائمة التشغيل.',
};
