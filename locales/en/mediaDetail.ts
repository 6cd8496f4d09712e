const mediaDetail = {
  officialTrailer: 'Official trailer',
  likeUnavailable: 'This title cannot be added to favourites',
  addedToFavorites: 'Added to favourites',
  removedFromFavorites: 'Removed from favourites',
  cannotOpenStream: 'This version cannot be opened right now.',
  synopsis: 'Synopsis',
  reminderOn: 'Reminder on',
  viewDetails: 'View details',
  cast: 'Cast',
  like: 'Like',
  liked: 'Liked',
  resume: 'Resume · {{remaining}} left',
  watchTrailer: 'Watch trailer',
  noTrailer: 'No trailer',
  actionTrailer: 'Trailer',
  actionVersion: 'Version',
  whichVersion: 'Which version?',
  linkCopied: 'Link copied',
  shareFailed: 'The link could not be shared',
  availableInPlaylist: 'In your playlist',
  loadError: 'This page could not be loaded.',
  available: 'Available',
  checking: 'Checking…',
  checkingPlaylist: 'Looking for this title in your playlist…',
  unavailable: 'Unavailable',
  pending: 'Not checked yet',
  notInPlaylist: 'Not in your playlist',
  notAvailableInPlaylist: 'This title is not in your playlist yet.',
  notFoundInPlaylist: 'This title has not been found in your playlist so far.',
  estimatedArrival: 'Expected',
  remindHint: 'Tell me when it arrives',
  remindOn: 'We will tell you when it arrives',
  streamUnavailable: 'No stream is available for this title.',
  formats: 'Formats',
  similarContent: 'You may also like',
  noSynopsisAvailable: 'No synopsis is available.',
} as const;
export default mediaDetail;

declare module 'i18next' {
  interface Texts {
    mediaDetail: typeof mediaDetail;
  }
}
