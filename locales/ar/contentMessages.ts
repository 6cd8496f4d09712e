export default {
  movies: 'الأفلام',
  series: 'المسلسلات',
  totalChannels_zero: 'لا قنوات',
  totalChannels_one: 'قناة واحدة',
  totalChannels_two: 'قناتان',
  totalChannels_few: '{{count}} قنوات',
  totalChannels_many: '{{count}} قناة',
  totalChannels_other: '{{count}} قناة',
  longPressToFavorite: 'اضغط مطولًا على قناة لإضافتها إلى المفضلة.',
  unknownTitle: 'عنوان غير معروف',
  unknownActor: 'ممثل غير معروف',
  nextEpisodeUpper: 'التالي',
};
