export default {
  managePlaylists: 'إدارة القائمة المستخدمة',
  regenerateCache: 'جلب جميع القوائم من جديد',
  regeneratingCache: 'تُجلب جميع القوائم من جديد. يمكنك متابعة المشاهدة.',
};
