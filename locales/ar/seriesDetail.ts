export default {
  noEpisodesFound: 'لم يتم العثور على حلقات.',
  season: 'الموسم {{number}}',
  episodes: 'الحلقات',
  loadingEpisodes: 'جارٍ تحميل الحلقات…',
  lastAvailable: 'أحدث حلقة: {{episode}}',
};
