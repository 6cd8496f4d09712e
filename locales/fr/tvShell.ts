export default {
  playlistExpired: 'Votre abonnement pour « {{name}} » est terminé',
  playlistExpiredHint:
    'Renouvelez-le auprès de votre fournisseur ou choisissez une autre playlist dans les réglages.',
  switchFailed: 'Un problème avec la playlist',
  matchStarting: '{{teams}} commence dans {{min}} min',
  matchStartingNow: '{{teams}} commence',
  matchOnChannel: 'Sur {{channel}}',
};
