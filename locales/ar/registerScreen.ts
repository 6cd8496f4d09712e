export default {
  and: ' و',
  backToLogin: 'العودة إلى تسجيل الدخول',
  checkYourEmail: 'تحقق من بريدك الوارد',
  emailResentSuccess: 'أُعيد إرسال الرسالة',
  errorSending: 'تعذّر إرسال الرسالة. حاول مرة أخرى.',
  iAcceptThe: 'أوافق على ',
  privacyPolicy: 'سياسة الخصوصية',
  resendEmail: 'إعادة إرسال الرسالة',
  termsOfService: 'شروط الاستخدام',
  verificationEmailSent: 'أرسلنا رابطًا إلى {{email}}. افتحه على هذا الجهاز للبدء.',
};
