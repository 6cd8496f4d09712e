export default {
  fullScreenTitle: 'Vous êtes hors ligne',
  retry: 'Vérifier à nouveau',
  stillOffline: 'Toujours pas de connexion',
};
