export default {
  cancel: 'إلغاء',
  play: 'تشغيل',
  pause: 'إيقاف مؤقت',
  close: 'إغلاق المشغّل',
  back: 'رجوع',
  playbackError: 'يتعذّر التشغيل الآن.',
  aspectFit: 'الصورة كاملة',
  aspectCover: 'ملء الشاشة',
  smallWindow: 'نافذة صغيرة',
  goLive: 'العودة إلى البث المباشر',
  introSlow: 'يستغرق البدء وقتًا أطول من المعتاد…',
  introStartLighter: 'البدء بجودة {{target}}',
};
