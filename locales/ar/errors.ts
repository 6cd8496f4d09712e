export default {
  tryAgain: 'إعادة المحاولة',
  unexpected: 'حدث خطأ ما',
};
