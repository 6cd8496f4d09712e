export default {
  emailRequired: 'أدخل بريدك الإلكتروني',
  invalidEmail: 'هذا البريد الإلكتروني غير صالح',
  passwordTooShort: 'يجب أن تتكون كلمة المرور من 8 أحرف على الأقل',
  passwordsNotMatch: 'كلمتا المرور غير متطابقتين',
};
