export default {
  noEpisodesFound: 'لم يتم العثور على حلقات.',
};
