export default {
  stepOf: 'Étape {{current}} sur {{total}} · {{label}}',
  tvAddPlaylistTitle: 'Ajoutez votre playlist',
  tvAddPlaylistSubtitle:
    'Votre fournisseur vous a donné un lien ou des identifiants. Appuyez sur OK dans un champ pour écrire.',
  tvSectionFormat: 'Qu’avez-vous reçu ?',
  tvTypeM3u: 'Un lien (M3U)',
  tvTypeXtream: 'Identifiant et mot de passe',
  tvTypeMac: 'Portail (MAC)',
  tvSectionDetails: 'Détails',
  macPortalLimited: 'Les portails donnent moins de détails sur les films et séries que les autres playlists.',
  validateAndContinue: 'Vérifier et ajouter',
  skipNoSubscription: 'Plus tard',
  followTitle: 'Qui soutenez-vous ?',
  followSubtitle:
    'Suivez des clubs, des compétitions et des joueurs. Nous trouvons la chaîne de chaque match.',
  followContinueWithout: 'Continuer sans',
  skip: 'Passer',
  finish: 'Terminer',
};
