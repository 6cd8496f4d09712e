export default {
  emailRequired: 'أدخل بريدك الإلكتروني',
  invalidEmail: 'هذا البريد الإلكتروني غير صالح',
  passwordTooShort: 'يجب أن تتكون كلمة المرور من 8 أحرف على الأقل',
  passwordsNotMatch: 'كلمتا المرور غير متطابقتين',
  urlRequired: 'يرجى إدخال العنوان',
  invalidUrlFormat: 'هذا ليس عنوانًا. يجب أن يبدو هكذا: http://server.example:8080',
  usernameRequiredXtream: 'يرجى إدخال اسم المستخدم',
  passwordRequiredXtream: 'يرجى إدخال كلمة المرور',
  macAddressRequired: 'يرجى إدخال عنوان MAC',
};
