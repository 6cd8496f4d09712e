export default {
  officialTrailer: 'الإعلان الرسمي',
};
