export default {
  managePlaylists: 'إدارة القائمة المستخدمة',
  regenerateCache: 'تحديث المكتبة بالكامل',
  regeneratingCache: 'يجري تحديث مكتبتك. يمكنك متابعة المشاهدة.',
};
