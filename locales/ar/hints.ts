export default {
  gotIt: 'فهمت',
  open: 'أرني',
  liveQuality: {
    title: 'عدة جودات لكل قناة',
    body: 'يختار Korvello واحدة لك، ويمكنك تحديد المفضلة.',
  },
  autoplayNext: {
    title: 'استرخِ',
    body: 'تتتابع الحلقات تلقائيًا. أغلق البطاقة لمشاهدة شارة النهاية.',
  },
  xray: {
    title: 'من هذا؟',
    body: 'افتح X-Ray من أدوات التحكم لرؤية الممثلين.',
  },
  moodRoulette: {
    title: 'محتار؟',
    body: 'صف مزاجك وسيجد Korvello شيئًا في قائمتك.',
  },
  sync: {
    title: 'أجهزتك متزامنة',
    body: 'ابدأ على الهاتف وتابع على التلفاز.',
  },
  tvLongPress: {
    title: 'اضغط OK مطولًا',
    body: 'الضغط المطوّل على قناة يفتح خياراتها.',
  },
};
