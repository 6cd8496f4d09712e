export default {
  noProgramInfo: 'لا معلومات عن البرنامج',
  noIptvSource: 'لا يوجد مزوّد تلفزيون بعد',
  addPlaylistToDiscover: 'أضف قائمة مزوّدك لمشاهدة قنواته هنا.',
  addSource: 'إضافة قائمة',
  streamError: 'لا يمكن فتح هذه القناة الآن.',
  filters: {
    movies: 'الأفلام',
    series: 'المسلسلات',
  },
};
