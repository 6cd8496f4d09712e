export default {
  genericError: 'Une erreur est survenue. Réessayez.',
  sessionExpired: 'Votre session a expiré. Veuillez vous reconnecter.',
  serverTimeout: 'Le serveur met trop de temps à répondre.',
  connectionRefused: 'Le serveur est injoignable. Vérifiez votre connexion.',
};
