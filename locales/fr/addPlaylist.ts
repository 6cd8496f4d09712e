export default {
  defaultName: 'Ma playlist',
  demo: 'Pas encore de fournisseur ? Essayez la démo',
  diagnosis: {
    botCheckpoint:
      'Ce serveur ne laisse entrer que les navigateurs web. Demandez une autre adresse à votre fournisseur.',
    credentialsRefused:
      'Le serveur refuse cet identifiant ou ce mot de passe. Vérifiez les deux, majuscules comprises.',
    dnsNotFound: 'Aucun serveur ne s’appelle « {{host}} ». Vérifiez l’adresse.',
    dnsNotFoundNoHost: 'Aucun serveur n’existe à cette adresse. Vérifiez-la.',
    emptyPlaylist:
      'Cette playlist est vide : elle ne contient ni chaînes, ni films, ni séries. Demandez à votre fournisseur si votre abonnement est actif.',
    expired: 'Votre abonnement chez ce fournisseur a pris fin.',
    expiredOn: 'Votre abonnement chez ce fournisseur a pris fin le {{date}}.',
    malformedLink: 'Ce lien est incomplet. Il devrait ressembler à ceci : {{example}}',
    notAPlaylist: 'Il n’y a pas de playlist à cette adresse. Le lien devrait ressembler à ceci : {{example}}',
    notAPlaylistStore:
      'Ce lien mène à une boutique d’applications ou à un site web, pas à une playlist. Le lien de votre fournisseur ressemble à ceci : {{example}}',
    notALink: 'Ceci est un fichier sur un appareil. Korvello a besoin d’un lien, qui commence par « http ».',
    notAPlaylistStream:
      'Ce lien ne contient qu’une seule chaîne ou un seul film. Celui de la playlist entière ressemble à ceci : {{example}}',
    notAServer:
      'Aucun serveur de télévision ne répond à cette adresse. Elle devrait ressembler à ceci : {{example}}',
    portalWantsLogin:
      'Ce portail demande un identifiant et un mot de passe, que vous ne pouvez pas saisir ici. Demandez à votre fournisseur un accès Xtream ou un lien M3U.',
    portalRefused:
      'Le portail refuse cet appareil : « {{reason}} ». Vérifiez l’adresse MAC, ou demandez à votre fournisseur de l’ajouter.',
    portalRefusedKind:
      'Le portail n’accepte pas ce type d’appareil : « {{reason}} ». Demandez à votre fournisseur lesquels il accepte.',
    refused:
      'Le serveur répond, mais refuse l’accès. Vérifiez l’identifiant et le mot de passe, ou demandez à votre fournisseur si votre abonnement est actif.',
    unreachable:
      'Le serveur ne répond pas pour le moment. Vérifiez l’adresse et son numéro de port, ou réessayez plus tard.',
    untrusted:
      'Aucune connexion sécurisée à ce serveur n’est possible : il n’a pas de certificat signé pour cette adresse par une autorité connue.',
  },
  title: 'Ajouter une playlist',
  firstTitle: 'Votre première playlist',
  intro:
    'Votre fournisseur vous a donné un lien ou des identifiants. Saisissez-les ici et Korvello affiche vos chaînes, films et séries.',
  pasteTitle: 'Vous avez copié le message ?',
  pasteBody: 'Collez-le en entier : le lien est trouvé et rempli pour vous.',
  pasteButton: 'Coller',
  pasteEmpty:
    'Aucun lien dans le presse-papiers. Copiez le message de votre fournisseur puis collez-le, ou saisissez l’adresse.',
  typeHintXtream: 'Un serveur avec un identifiant et un mot de passe. C’est le cas le plus courant.',
  typeHintM3u: 'Un long lien, souvent avec « get.php » ou « .m3u ».',
  typeHintMac: 'Un portail qui vous reconnaît à l’adresse MAC de votre boîtier.',
  server: 'Adresse du serveur',
  identifier: 'Identifiant',
  password: 'Mot de passe',
  passwordHint: 'Celui de votre fournisseur',
  nameOptional: 'Nom (facultatif)',
  playlistName: 'Nom',
  m3uUrl: 'Lien de la playlist',
  m3uCarriesXtream:
    'Ce lien contient des identifiants : Korvello pourra aussi afficher les programmes et les fiches.',
  portalUrl: 'Adresse du portail',
  macAddress: 'Adresse MAC',
  macAddressInvalid: 'Une adresse MAC a six paires : 00:1A:79:12:34:56',
  checking: 'Vérification chez votre fournisseur…',
  added: 'Playlist ajoutée',
  filling: 'Récupération de vos chaînes, films et séries…',
  findingOut: 'Recherche de la cause…',
  add: 'Ajouter la playlist',
  tryHttp: 'Essayer sans chiffrement (http)',
  tryHttps: 'Essayer avec chiffrement (https)',
  linkXtreamFilled: 'Lien trouvé : serveur, identifiant et mot de passe sont remplis.',
  linkM3uFilled: 'Lien trouvé et rempli.',
  linkMacFilled: 'Lien trouvé : l’adresse du portail et l’adresse MAC sont remplies.',
  playlistType: 'Type',
  information: 'Informations',
  authentication: 'Connexion',
  validating: 'Vérification de la connexion…',
  validatingSubtitle: 'Nous contactons votre fournisseur. Cela prend quelques secondes.',
  correctFormErrors: 'Corrigez les champs signalés',
  xtreamRecommendedTip: 'Xtream est recommandé : il apporte aussi le guide.',
};
