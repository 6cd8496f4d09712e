export default {
  settingsTitle: 'التنزيلات',
  settingsSubtitle: 'أين وكيف تُحفظ الأفلام',
};
