export default {
  settingsTitle: 'Téléchargements',
  settingsSubtitle: 'Où et comment les films sont gardés',
};
