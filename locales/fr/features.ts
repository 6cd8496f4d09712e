export default {
  portuguese: {
    title: 'En portugais',
    body: 'Korvello parle le portugais du Brésil et du Portugal.',
  },
  pairTv: {
    title: 'Associer un téléviseur',
    body: 'Connectez votre TV avec un code, sans mot de passe.',
  },
  profiles: {
    title: 'Profils',
    body: 'Chacun ses favoris et son historique.',
  },
  sync: {
    title: 'Tout est synchronisé',
    body: 'Favoris et progression vous suivent sur chaque appareil.',
  },
  multiPlaylist: {
    title: 'Plusieurs playlists',
    body: 'Ajoutez tous vos fournisseurs et passez de l’un à l’autre.',
  },
  moodRoulette: {
    title: 'Roulette des envies',
    body: 'Dites votre envie, on trouve quoi regarder.',
  },
  communityTrending: {
    title: 'Tendances',
    body: 'Les titres les plus regardés du moment.',
  },
  actorPages: {
    title: 'Pages d’acteurs',
    body: 'Ouvrez un acteur pour voir ses films dans votre playlist.',
  },
  groupedVersions: {
    title: 'Un film, toutes ses versions',
    body: 'Qualités et langues sous une seule affiche.',
  },
  hiddenCategories: {
    title: 'Masquer des catégories',
    body: 'Ne gardez que les catégories que vous regardez.',
  },
  autoplayNext: {
    title: 'Épisode suivant',
    body: 'L’épisode suivant démarre tout seul.',
  },
  skipIntro: {
    title: 'Passer le générique',
    body: 'Passez résumés et génériques d’un geste.',
  },
  resume: {
    title: 'Reprendre la lecture',
    body: 'Ce que vous avez commencé vous attend sur l’accueil.',
  },
  xray: {
    title: 'X-Ray',
    body: 'Voyez la distribution sans quitter le film.',
  },
  liveQuality: {
    title: 'Qualité du direct',
    body: 'Choisissez la qualité de lancement des chaînes.',
  },
  liveGrouped: {
    title: 'Des chaînes bien rangées',
    body: 'Chaque chaîne apparaît une fois, avec toutes ses qualités.',
  },
  liveRecents: {
    title: 'Chaînes récentes',
    body: 'Revenez aussitôt à vos dernières chaînes.',
  },
  replay: {
    title: 'Replays',
    body: 'Regardez une émission manquée depuis le guide.',
  },
  tvHome: {
    title: 'Vos chaînes sur l’accueil',
    body: 'Vos chaînes sont à une touche.',
  },
  tvLongPress: {
    title: 'Maintenez OK',
    body: 'Maintenez OK sur une chaîne pour ses options.',
  },
  onlineSubtitles: {
    title: 'Sous-titres en ligne',
    body: 'Trouvez des sous-titres dans votre langue pendant la lecture.',
  },
  gestures: {
    title: 'Gestes du lecteur',
    body: 'Double appui pour avancer, glissez pour le volume.',
  },
  pipBackground: {
    title: 'Lecture en arrière-plan',
    body: 'La lecture continue dans une autre application.',
  },
  keyboardShortcuts: {
    title: 'Raccourcis clavier',
    body: 'Pilotez le lecteur au clavier.',
  },
  downloads: {
    title: 'Téléchargements',
    body: 'Emportez films et épisodes, sans réseau.',
  },
  matchSheet: {
    title: 'Feuille de match',
    body: 'Compositions, score et chaîne de diffusion.',
  },
  notifications: {
    title: 'Notifications',
    body: 'Sachez quand un match commence ou qu’un titre arrive.',
  },
  monitoring: {
    title: 'État du fournisseur',
    body: 'Voyez si votre fournisseur est fiable et rapide.',
  },
  expiryAlert: {
    title: 'Alerte d’expiration',
    body: 'Voyez à temps quand votre abonnement se termine.',
  },
};
