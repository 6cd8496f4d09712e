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
  delayBoxOffice: '~{{days}} يوم بعد السينما',
  delayStreaming: '~{{days}} يوم بعد البث',
  delayGeneric: '~{{days}} يوم بعد الإصدار',
};
