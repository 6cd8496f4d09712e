export default {
  fullScreenTitle: 'أنت غير متصل',
  retry: 'تحقّق مجددًا',
  stillOffline: 'لا يوجد اتصال بعد',
};
