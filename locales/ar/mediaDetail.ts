export default {
  officialTrailer: 'الإعلان الرسمي',
  likeUnavailable: 'لا يمكن إضافة هذا العنوان إلى المفضلة',
  addedToFavorites: 'أُضيف إلى المفضلة',
  removedFromFavorites: 'أُزيل من المفضلة',
  cannotOpenStream: 'تعذّر فتح هذه النسخة الآن.',
  synopsis: 'القصة',
  reminderOn: 'التذكير مفعّل',
  viewDetails: 'عرض التفاصيل',
};
