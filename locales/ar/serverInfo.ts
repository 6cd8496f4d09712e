export default {
  invalidDate: 'تاريخ غير معروف',
  authentication: 'الحساب',
};
