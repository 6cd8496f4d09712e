export default {
  cancel: 'إلغاء',
};
