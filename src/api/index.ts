/**
 * The backend's contract, imported as `Api`: the page has types of its own for films, channels and the like.
 */
export type * from './accounts.ts';
export type * from './calendar.ts';
export type * from './calls.ts';
export type * from './catalogue.ts';
export type * from './channel_health.ts';
export type * from './contract.ts';
export type * from './feed.ts';
export type * from './feedback.ts';
export type * from './library.ts';
export type * from './live.ts';
export type * from './monitoring.ts';
export type * from './notifications.ts';
export type * from './people.ts';
export type * from './playlists.ts';
export type * from './profiles.ts';
export type * from './settings.ts';
export type * from './sports.ts';
export type * from './streams.ts';
export type * from './subtitles.ts';
export type * from './titles.ts';
