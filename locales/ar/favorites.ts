export default {
  movies: 'الأفلام',
  series: 'المسلسلات',
  artist: 'فنان',
  changeFailed: 'تعذّر حفظ التغيير. حاول مرة أخرى.',
};
