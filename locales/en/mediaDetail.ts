const mediaDetail = {
  officialTrailer: 'Official trailer',
  likeUnavailable: 'This title cannot be added to favourites',
  addedToFavorites: 'Added to favourites',
  removedFromFavorites: 'Removed from favourites',
  cannotOpenStream: 'This version cannot be opened right now.',
  synopsis: 'Synopsis',
  reminderOn: 'Reminder on',
  viewDetails: 'View details',
} as const;
export default mediaDetail;

declare module 'i18next' {
  interface Texts {
    mediaDetail: typeof mediaDetail;
  }
}
