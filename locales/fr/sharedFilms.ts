export default {
  tokenUnavailable: 'Connectez-vous pour voir cette page.',
  cannotLoadFilms: 'Impossible de charger les films.',
  error: 'Une erreur est survenue : {{error}}',
  retry: 'Réessayer',
  sharedFilms: 'Films en commun',
  noSharedFilmsFound: 'Aucun film en commun trouvé.',
};
