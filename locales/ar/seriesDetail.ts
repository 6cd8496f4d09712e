export default {
  noEpisodesFound: 'لم يتم العثور على حلقات.',
  season: 'الموسم {{number}}',
  episodes: 'الحلقات',
};
