export default {
  title: 'الإشعارات',
  unreadCount_zero: 'غير المقروءة: {{count}}',
  unreadCount_one: 'غير المقروءة: {{count}}',
  unreadCount_two: 'غير المقروءة: {{count}}',
  unreadCount_few: 'غير المقروءة: {{count}}',
  unreadCount_many: 'غير المقروءة: {{count}}',
  unreadCount_other: 'غير المقروءة: {{count}}',
  allRead: 'لا شيء غير مقروء',
  markAllRead: 'تعليم الكل كمقروء',
  errorLoading: 'تعذّر تحميل إشعاراتك.',
  retry: 'إعادة المحاولة',
  empty: 'لا إشعارات بعد',
};
