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
  delayBoxOffice: 'الأيام بعد السينما: نحو {{days}}',
  delayStreaming: 'الأيام بعد البث: نحو {{days}}',
  delayGeneric: 'الأيام بعد الإصدار: نحو {{days}}',
};
