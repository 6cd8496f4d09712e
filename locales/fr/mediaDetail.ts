export default {
  officialTrailer: 'Bande-annonce officielle',
  likeUnavailable: 'Ce titre ne peut pas être ajouté aux favoris',
  addedToFavorites: 'Ajouté aux favoris',
  removedFromFavorites: 'Retiré des favoris',
  cannotOpenStream: 'Impossible d’ouvrir cette version pour le moment.',
  synopsis: 'Synopsis',
  reminderOn: 'Rappel activé',
  viewDetails: 'Voir les détails',
};
