export default {
  title: 'اكتشف Korvello',
  triedLabel: 'الميزات التي جرّبتها',
  progress: '{{done}} من {{total}}',
  newBadge: 'جديد',
  tried: 'تمت التجربة',
  actionSet: 'ضبط',
  actionCreate: 'إنشاء',
  actionSee: 'عرض',
  actionTry: 'تجربة',
  area: {
    sources: 'الحساب والقوائم',
    discover: 'اعثر على ما تشاهده',
    watch: 'الأفلام والمسلسلات',
    live: 'البث المباشر',
    player: 'المشغّل',
    alerts: 'الرياضة والتنبيهات',
  },
};
