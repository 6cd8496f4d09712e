export default {
  title: 'تعديل القائمة',
  subtitle: 'الاسم والعنوان وبيانات الدخول',
  securityNotice: 'أدخل كلمة المرور مجددًا: لا تُعرض أبدًا، ولا حتى هنا.',
  nameRequired: 'يرجى إدخال اسم',
  minChars: '3 أحرف على الأقل',
  saveChanges: 'حفظ التغييرات',
  updatedSuccess: 'حُفظت «{{name}}»',
};
