export default {
  invalidDate: 'تاريخ غير معروف',
  never: 'أبدًا',
};
