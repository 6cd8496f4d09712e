import type * as Api from '#api/index.ts';

/**
 * What changes in one place and is shown in others. Stores name theirs in the
 * `reloadAfter` of their life cycle.
 */
export type Subject =
  | 'favourites'
  /** Favourite teams, and everything else that is followed. */
  | 'teams'
  | 'favouriteChannels'
  | 'hiddenCategories'
  | 'bookmarks'
  /** Another device has saved a position. */
  | 'progress'
  /** Something was taken out of the history, or all of it. */
  | 'history'
  | 'reminders'
  /** The country whose broadcasters the backend names. */
  | 'country'
  | 'language';

/**
 * The subject of each call that changes one. Positions are missing here, because a device that plays saves
 * one every 15 seconds and its own stores know it already.
 */
const SUBJECT_OF_CALL: { readonly [Call in keyof Api.Calls]?: Subject } = {
  'POST /favorites/movies': 'favourites',
  'DELETE /favorites/movies/:id': 'favourites',
  'POST /favorites/series': 'favourites',
  'DELETE /favorites/series/:id': 'favourites',
  'POST /favorites/stars': 'favourites',
  'POST /favorites/teams': 'teams',
  'DELETE /favorites/teams/:id': 'teams',
  'POST /follows': 'teams',
  'DELETE /follows/:id': 'teams',
  'POST /player/live/favorites': 'favouriteChannels',
  'DELETE /player/live/favorites/:key': 'favouriteChannels',
  'POST /bookmarks': 'bookmarks',
  'DELETE /bookmarks/:stream/:type': 'bookmarks',
  'DELETE /watch-progress': 'history',
  'DELETE /watch-progress/:stream/:type': 'history',
  'POST /calendar/reminders': 'reminders',
  'DELETE /calendar/reminders': 'reminders',
  'POST /calendar/reminders/found': 'reminders',
  'PUT /preferences/tv-country': 'country',
  'PUT /profiles/:id/hidden-categories': 'hiddenCategories',
};

const calls = Object.entries(SUBJECT_OF_CALL).map(([call, subject]) => ({
  subject,
  pattern: new RegExp(`^${call.replace(/:\w+/g, '[^/?]+')}(\\?|$)`),
}));

/** What a successful call has changed, or undefined if nothing that others show. */
export const subjectOfCall = (method: Api.Method, path: string) =>
  calls.find(({ pattern }) => pattern.test(`${method} ${path}`))?.subject;

/** The tables whose changes the backend reports to all devices. `row` is empty for a deletion. */
export const SUBJECT_OF_TABLE: Readonly<Record<string, (row: object) => Subject>> = {
  favorite_movies: () => 'favourites',
  favorite_series: () => 'favourites',
  favorite_channels: () => 'favouriteChannels',
  bookmarks: () => 'bookmarks',
  // A row that names an episode as its card is that of a series which was taken off "Continue watching".
  watch_progress: (row: { card?: unknown }) =>
    Object.keys(row).length === 0 || (row.card && row.card !== 'open') ? 'history' : 'progress',
};
