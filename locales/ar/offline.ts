export default {
  fullScreenTitle: 'أنت غير متصل',
  retry: 'التحقق مجددًا',
  stillOffline: 'لا يوجد اتصال بعد',
  emptyStateTitle: 'لا يوجد اتصال بالإنترنت',
  emptyStateBody: 'تحقّق من الشبكة ثم حاول مرة أخرى.',
  emptyStateBodyWithDownloads: 'يمكنك مشاهدة ما نزّلته من دون اتصال.',
  viewMyDownloads: 'عرض تنزيلاتي',
};
