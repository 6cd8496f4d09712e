export default {
  nav: {
    search: 'بحث',
    live: 'البث المباشر',
    agenda: 'الأجندة',
    settings: 'الإعدادات',
  },
};
