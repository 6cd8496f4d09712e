export default {
  close: 'Fermer',
  privacyContent:
    'Nous conservons ce dont le service a besoin : votre adresse e-mail, vos profils, vos playlists avec leurs accès, vos favoris et votre progression.\n\nCela vous permet de tout retrouver sur chacun de vos appareils. Nous ne vendons pas ces données et ne nous en servons pas pour la publicité.\n\nVotre mot de passe n’est enregistré que sous une forme que personne ne peut lire. Ce que vous regardez vient directement de votre fournisseur, qui voit votre connexion.\n\nSi vous supprimez votre compte dans les réglages, tout cela est supprimé avec lui.',
  privacyPolicy: 'Politique de confidentialité',
  termsContent:
    'Korvello lit les chaînes, films et séries des playlists que vous ajoutez vous-même. L’application ne fournit aucun contenu, et nous ne sommes pas le fournisseur du vôtre.\n\nN’utilisez que des playlists que vous avez le droit d’utiliser. Vous êtes responsable de ce que vous ajoutez et regardez.\n\nVotre compte est pour vous et votre foyer. Gardez votre mot de passe pour vous et prévenez-nous si quelqu’un d’autre le connaît.\n\nNous pouvons modifier ou arrêter des parties du service et vous en informerons à temps. Vous pouvez supprimer votre compte à tout moment dans les réglages.',
  termsOfUse: 'Conditions d’utilisation',
  privacyPolicySubtitle: 'Ce que deviennent vos données',
  termsOfUseSubtitle: 'Les règles d’utilisation de Korvello',
};
