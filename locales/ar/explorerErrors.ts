export default {
  genericError: 'حدث خطأ. يُرجى المحاولة مرة أخرى.',
  sessionExpired: 'انتهت جلستك. يرجى تسجيل الدخول من جديد.',
  serverTimeout: 'يستغرق الخادم وقتًا طويلًا للرد.',
  connectionRefused: 'تعذّر الوصول إلى الخادم. تحقق من اتصالك.',
};
