export default {
  officialTrailer: 'Trailer oficial',
  likeUnavailable: 'Este título não pode ser adicionado aos favoritos',
  addedToFavorites: 'Adicionado aos favoritos',
  removedFromFavorites: 'Removido dos favoritos',
  cannotOpenStream: 'Não é possível abrir esta versão agora.',
  synopsis: 'Sinopse',
  reminderOn: 'Lembrete ativado',
  viewDetails: 'Ver detalhes',
};
