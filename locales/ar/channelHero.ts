export default {
  whereToWatch: 'أين تشاهد',
  broadcastNotAnnounced: 'لم تُعلن القناة الناقلة بعد',
  availableCount: 'المتاح {{available}} من {{total}}',
};
