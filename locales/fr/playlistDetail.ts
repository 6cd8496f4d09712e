export default {
  subscriptionExpired: 'Abonnement expiré',
  expiresIn: 'Expire dans {{time}}',
  server: 'Serveur : {{location}}',
  channelHealth: 'État des chaînes',
  channelHealthSubtitle: 'Découvrez quelles chaînes fonctionnent',
  dataRefreshed: 'Données actualisées',
  loadingData: 'Chargement…',
  loadingError: 'Impossible de charger le détail',
  retry: 'Réessayer',
};
