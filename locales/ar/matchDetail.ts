export default {
  details: 'التفاصيل',
  yourPlayers: 'لاعبوك',
  openFailed: 'تعذّر فتح القناة',
  notInPlaylist: 'ليست في قائمتك',
  searchingPlaylist: 'جارٍ البحث في قائمتك…',
  nowOnAir: 'الآن: {{title}}',
  watchOn: 'شاهد على {{channel}}',
  remindMe: 'ذكّرني',
  atHome: 'على أرضه',
  inProgress: 'جارية',
  kickoffIn: 'تبدأ بعد {{time}}',
};
