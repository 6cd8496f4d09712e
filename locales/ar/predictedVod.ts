export default {
  movie: 'فيلم',
  series: 'مسلسل',
  asRole: 'بدور',
  forYou: 'لك',
  availableNow: 'متاح الآن',
  shouldBeAvailable: 'يُفترض أن يكون متاحًا',
  today: 'اليوم',
  tomorrow: 'غدًا',
  countdown: 'الأيام المتبقية: {{days}}',
  delayBoxOffice: 'بعد السينما بنحو {{days}} يومًا',
  delayStreaming: 'بعد البث بنحو {{days}} يومًا',
  delayGeneric: 'بعد الإصدار بنحو {{days}} يومًا',
};
