export default {
  cancel: 'إلغاء',
  close: 'إغلاق',
  esc: 'Esc',
  toCancel: 'للإلغاء',
};
