export default {
  officialTrailer: 'Tráiler oficial',
  likeUnavailable: 'Este título no se puede añadir a favoritos',
  addedToFavorites: 'Añadido a favoritos',
  removedFromFavorites: 'Eliminado de favoritos',
  cannotOpenStream: 'No se puede abrir esta versión en este momento.',
  synopsis: 'Sinopsis',
  reminderOn: 'Recordatorio activado',
  viewDetails: 'Ver detalles',
};
