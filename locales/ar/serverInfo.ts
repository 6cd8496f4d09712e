export default {
  invalidDate: 'تاريخ غير معروف',
  never: 'أبدًا',
  authentication: 'الحساب',
};
