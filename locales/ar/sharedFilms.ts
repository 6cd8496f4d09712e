export default {
  tokenUnavailable: 'سجّل الدخول لعرض هذه الصفحة.',
  cannotLoadFilms: 'تعذّر تحميل الأفلام.',
  error: 'تعذّر تحميل هذه الصفحة. حاول مرة أخرى.',
  retry: 'إعادة المحاولة',
  sharedFilms: 'أفلام مشتركة',
  noSharedFilmsFound: 'لم يُعثر على أفلام مشتركة.',
};
