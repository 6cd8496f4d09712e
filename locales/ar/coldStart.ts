export default {
  finalize: 'اقتربنا من النهاية',
  library: 'جارٍ فتح مكتبتك',
  personalData: 'جارٍ البحث عن آخر ما شاهدته',
  playlists: 'جارٍ تحميل قوائمك',
  profile: 'جارٍ تحميل ملفك الشخصي',
  session: 'سعداء برؤيتك',
  token: 'جارٍ الاتصال',
};
