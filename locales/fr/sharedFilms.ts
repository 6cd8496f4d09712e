export default {
  tokenUnavailable: 'Connectez-vous pour voir cette page.',
  cannotLoadFilms: 'Impossible de charger les films.',
  error: 'Impossible de charger cette page. Réessayez.',
  retry: 'Réessayer',
  sharedFilms: 'Films en commun',
  noSharedFilmsFound: 'Aucun film en commun trouvé.',
};
