/**
 * Supplies the English texts for live television and its programme guide. Day names cover
 * yesterday to tomorrow, so other days need a text from elsewhere. A count of 1 reads "1 stream",
 * and 3 reads "3 streams".
 */
const liveTv = {
  guideToday: 'Today',
  guideTomorrow: 'Tomorrow',
  guideNoProgram: 'No programme information',
  guideYesterday: 'Yesterday',
  guide: 'Guide',
  guideWatchReplay: 'Watch from the start',
  guideWatchLive: 'Watch the channel live',
  guideLoading: 'Loading the guide…',
  guideReplayHint: 'OK for the replay',
  recents: 'Last watched',
  streamCount_one: '{{count}} stream',
  streamCount_other: '{{count}} streams',
  liveNow: 'On air now',
  favoriteNotSaved: 'The change to your favourites could not be saved',
} as const;
export default liveTv;

declare module 'i18next' {
  interface Texts {
    liveTv: typeof liveTv;
  }
}
