export default {
  tokenUnavailable: 'سجّل الدخول لعرض هذه الصفحة.',
  cannotLoadFilms: 'تعذّر تحميل الأفلام.',
  error: 'حدث خطأ: {{error}}',
  retry: 'إعادة المحاولة',
  sharedFilms: 'أفلام مشتركة',
  noSharedFilmsFound: 'لم يُعثر على أفلام مشتركة.',
};
