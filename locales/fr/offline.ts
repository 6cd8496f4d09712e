export default {
  fullScreenTitle: 'Vous êtes hors ligne',
  retry: 'Vérifier à nouveau',
  stillOffline: 'Toujours pas de connexion',
  emptyStateTitle: 'Pas de connexion à Internet',
  emptyStateBody: 'Vérifiez votre réseau, puis réessayez.',
  emptyStateBodyWithDownloads: 'Vos téléchargements restent disponibles sans connexion.',
  viewMyDownloads: 'Voir mes téléchargements',
};
