export default {
  playlistExpired: 'انتهى اشتراكك في «{{name}}»',
  playlistExpiredHint: 'جدّده لدى مزوّدك أو اختر قائمة أخرى من الإعدادات.',
  switchFailed: 'هناك مشكلة في القائمة',
  matchStarting: 'تبدأ مباراة {{teams}} بعد {{min}} د',
  matchStartingNow: 'تبدأ مباراة {{teams}} الآن',
  matchOnChannel: 'على {{channel}}',
};
