export default {
  body: 'Une playlist apporte les chaînes, films et séries de votre fournisseur. En attendant de pouvoir ajouter la vôtre ici, celle-ci montre ce que Korvello sait faire.',
  defaultName: 'Ma playlist',
  demo: 'Ajouter la playlist de démonstration',
  diagnosis: {
    botCheckpoint:
      'Une page de protection précède ce serveur et ne laisse entrer que les navigateurs. Demandez une autre adresse à votre fournisseur.',
    credentialsRefused:
      'Le serveur refuse cet identifiant ou ce mot de passe. Vérifiez les deux, majuscules comprises.',
    dnsNotFound: 'Aucun serveur ne s’appelle « {{host}} ». Vérifiez l’adresse.',
    dnsNotFoundNoHost: 'Aucun serveur n’existe à cette adresse. Vérifiez-la.',
    expired: 'Votre abonnement chez ce fournisseur a pris fin.',
    expiredOn: 'Votre abonnement chez ce fournisseur a pris fin le {{date}}.',
    malformedLink: 'Ce lien est incomplet. Il devrait ressembler à ceci : {{example}}',
    notAPlaylist:
      'Cette adresse mène à une page web, pas à une playlist. Le lien devrait ressembler à ceci : {{example}}',
    notAPlaylistStore:
      'Ce lien mène à une boutique d’applications ou à un site web, pas à une playlist. Le lien de votre fournisseur ressemble à ceci : {{example}}',
    notAServer:
      'Aucun serveur de télévision ne répond à cette adresse. Elle devrait ressembler à ceci : {{example}}',
    unreachable:
      'Le serveur ne répond pas pour le moment. Réessayez plus tard ou contactez votre fournisseur.',
  },
  failed: 'La playlist n’a pas pu être ajoutée. Réessayez.',
  later: 'Plus tard',
  title: 'Votre première playlist',
};
