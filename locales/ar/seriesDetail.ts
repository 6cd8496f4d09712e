export default {
  noEpisodesFound: 'لم يتم العثور على حلقات.',
  episodes: 'الحلقات',
  loadingEpisodes: 'جارٍ تحميل الحلقات…',
  lastAvailable: 'أحدث حلقة: {{episode}}',
};
