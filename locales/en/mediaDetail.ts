/**
 * Supplies the English texts of a title's detail page, from cast and trailer labels to playlist
 * availability and errors. The resume text shows remaining, yet its suffix is picked by count.
 * English words both forms alike, and both keys are there because a lookup with count 1 ends in
 * _one and any other in _other. A remaining of "12 min" gives "Resume · 12 min left".
 */
const mediaDetail = {
  officialTrailer: 'Official trailer',
  addedToFavorites: 'Added to favourites',
  removedFromFavorites: 'Removed from favourites',
  cannotOpenStream: 'This version cannot be opened right now.',
  synopsis: 'Synopsis',
  reminderOn: 'Reminder on',
  viewDetails: 'View details',
  cast: 'Cast',
  resume_one: 'Resume · {{remaining}} left',
  resume_other: 'Resume · {{remaining}} left',
  actionTrailer: 'Trailer',
  actionVersion: 'Version',
  whichVersion: 'Which version?',
  linkCopied: 'Link copied',
  shareFailed: 'The link could not be shared',
  availableInPlaylist: 'In your playlist',
  loadError: 'This page could not be loaded.',
  checking: 'Checking…',
  checkingPlaylist: 'Looking for this title in your playlist…',
  notAvailableInPlaylist: 'This title is not in your playlist yet.',
  notFoundInPlaylist: 'This title has not been found in your playlist so far.',
  estimatedArrival: 'Expected',
  remindOn: 'We will tell you when it arrives',
  streamUnavailable: 'This title cannot be watched right now. Please try again later.',
  noSynopsisAvailable: 'No synopsis is available.',
} as const;
export default mediaDetail;

declare module 'i18next' {
  interface Texts {
    mediaDetail: typeof mediaDetail;
  }
}
