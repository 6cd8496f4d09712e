export default {
  later: 'لاحقًا',
  soloDev: {
    title: 'شكرًا لمشاهدتك',
    subtitle: 'Korvello مشروع مستقل، ويسعدنا أنك تستمتع به.',
  },
  rating: {
    title: 'هل يعجبك Korvello؟',
    subtitle: 'التقييم لا يستغرق سوى لحظة ويساعد الآخرين على اكتشافه.',
    cta: 'تقييم',
  },
  discord: {
    title: 'شاركنا رأيك',
    subtitle: 'شارك أفكارك واحصل على المساعدة في المجتمع.',
    cta: 'انضمام',
  },
};
