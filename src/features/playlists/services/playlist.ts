import type * as Api from '#api/index.ts';
import { positiveIntOf, realOf, rowOf, textOf, wholeNumberOf } from '#core/read_values.ts';

const STATUSES = ['online', 'offline', 'warning', 'pending', 'maintenance', 'validating'] as const;
export type PlaylistStatus = (typeof STATUSES)[number];
/** By the spelling that the backend and the cache use. */
const TYPES = {
  M3U: 'm3u',
  XTREAM: 'xtream',
  MAC_PORTAL: 'macPortal',
} as const satisfies Record<Api.PlaylistType, string>;
export type PlaylistType = (typeof TYPES)[keyof typeof TYPES];

/** What the viewer has added to get television from a provider. */
export interface Playlist {
  readonly id: string;
  readonly name: string;
  /** An ISO date. Null where the backend does not say it. */
  readonly createdAt: string | null;
  /** The address of the list, server or portal. It may contain a login, so it is never shown or logged. */
  readonly url: string;
  readonly username: string | null;
  readonly type: PlaylistType | null;
  readonly status: PlaylistStatus;
  /** In percent. */
  readonly uptime: number;
  readonly responseTime: number;
  readonly channelCount: number;
  readonly movieCount: number;
  readonly seriesCount: number;
  /** An ISO date. */
  readonly lastUpdate: string | null;
  readonly expirationDate: string | null;
  readonly qualityScore: number;
  readonly tmdbIntegration: string | null;
  readonly macAddress: string | null;
  readonly statusReason: string | null;
  /** How many streams may play at once; null if the provider does not say. */
  readonly maxConnections: number | null;
  /** Whether the film database in use describes its titles. The invented one describes only the demo. */
  readonly hasFilmData: boolean;
  /** Whether the backend knows the matches that it shows. */
  readonly hasMatchSchedule: boolean;
  /** Whether the backend finds subtitles for its films and episodes. */
  readonly hasOnlineSubtitles: boolean;
  /** Whether the backend knows the intros of its episodes. */
  readonly hasIntroSegments: boolean;
  /** Whether the backend takes the keys of channels. Others may refuse a call with members that they don't know. */
  readonly takesChannelKeys: boolean;
  /** The login and the form of live streams are never stored with the list. */
  readonly xtreamHost: string | null;
  readonly xtreamUsername: string | null;
  readonly xtreamPassword: string | null;
  readonly liveUrlFormat: Api.LiveFormat | null;
}

const SOURCE_FIELDS = ['type', 'url', 'username', 'macAddress'] as const;
/** Which content a playlist leads to. Another password still leads to the same. */
export type PlaylistSource = {
  readonly [Field in (typeof SOURCE_FIELDS)[number]]: string | number | null;
};
export const sourceFrom = (
  read: (field: keyof PlaylistSource) => string | number | null,
): PlaylistSource => ({
  type: read('type'),
  url: read('url'),
  username: read('username'),
  macAddress: read('macAddress'),
});

/** A field that one of them leaves out is no difference. */
export const hasSameContent = (one: PlaylistSource, other: PlaylistSource) =>
  SOURCE_FIELDS.every((field) => !one[field] || !other[field] || one[field] === other[field]);

/**
 * Tells a playlist from one that had its id, but has been deleted and added again or leads elsewhere. It may contain a
 * login, so it is never shown or logged.
 */
export const playlistKey = (playlist: Pick<Playlist, 'id' | 'createdAt'> & PlaylistSource) =>
  JSON.stringify([playlist.id, playlist.createdAt, ...SOURCE_FIELDS.map((field) => playlist[field])]);

/** Returns null when the value is not a playlist. */
export function readPlaylist(value: unknown): Playlist | null {
  const row: Api.Unread<Api.Playlist> = rowOf(value);
  const text = (key: keyof Api.Playlist) => (typeof row[key] === 'string' ? row[key] : null);
  const count = (key: keyof Api.Playlist) => wholeNumberOf(row[key]) ?? 0;
  const id = textOf(row.id);
  if (!id) return null;
  return {
    id,
    name: text('name') ?? '',
    createdAt: text('createdAt'),
    url: text('url') ?? '',
    username: text('username'),
    type: readPlaylistType(row.type),
    status: readPlaylistStatus(row.status) ?? 'offline',
    uptime: realOf(row.uptime) ?? 0,
    responseTime: count('responseTime'),
    channelCount: count('channelCount'),
    movieCount: count('movieCount'),
    seriesCount: count('seriesCount'),
    lastUpdate: text('lastUpdate'),
    expirationDate: text('expirationDate'),
    qualityScore: realOf(row.qualityScore) ?? 0,
    tmdbIntegration: text('tmdbIntegration'),
    macAddress: text('macAddress'),
    statusReason: text('statusReason'),
    maxConnections: positiveIntOf(row.maxConnections),
    hasFilmData: row.hasFilmData !== false,
    hasMatchSchedule: row.hasMatchSchedule !== false,
    hasOnlineSubtitles: row.hasOnlineSubtitles !== false,
    hasIntroSegments: row.hasIntroSegments !== false,
    takesChannelKeys: row.takesChannelKeys === true,
    xtreamHost: text('xtreamHost'),
    xtreamUsername: text('xtreamUsername'),
    xtreamPassword: text('xtreamPassword'),
    liveUrlFormat: readLiveFormat(row.liveUrlFormat),
  };
}

/** The cached form of a playlist, without the login. `readPlaylist` reads it back. */
export function storedPlaylist({ type, ...playlist }: Playlist) {
  const { xtreamHost, xtreamUsername, xtreamPassword, liveUrlFormat, ...stored } = playlist;
  return { ...stored, type: type && typeOnWire(type).toLowerCase() };
}

export const typeOnWire = (type: PlaylistType) =>
  (Object.keys(TYPES) as Api.PlaylistType[]).find((word) => TYPES[word] === type)!;

export function readPlaylistType(value: unknown): PlaylistType | null {
  const word = String(value).toUpperCase();
  return Object.hasOwn(TYPES, word) ? TYPES[word as Api.PlaylistType] : null;
}

export function readPlaylistStatus(value: unknown): PlaylistStatus | undefined {
  const word = String(value).toLowerCase();
  return STATUSES.find((status) => status === word);
}

const LIVE_FORMATS: readonly Api.LiveFormat[] = ['m3u8', 'ts', 'short'];
export const readLiveFormat = (value: unknown) => LIVE_FORMATS.find((format) => format === value) ?? null;

/** Whether the backend has yet to finish checking the playlist. */
export const isInValidation = ({ status }: Pick<Playlist, 'status'>) =>
  status === 'validating' || status === 'pending';

/** Whether the playlist can have films or series, by the backend's numbers. Ask `offers` about the active one. */
export const mayHaveTitles = ({ type, channelCount, movieCount, seriesCount }: Playlist) =>
  type !== 'm3u' || channelCount < 1 || movieCount + seriesCount > 0;

export type Subscription = Pick<Playlist, 'status' | 'statusReason' | 'expirationDate'>;

/**
 * "ended" means that the provider no longer serves the account. Some go on serving one that has run out, which is
 * only "over".
 */
export function subscriptionOf({ status, statusReason, expirationDate }: Subscription) {
  const hasRunOut = statusReason === 'subscription_expired';
  if (hasRunOut && status === 'offline') return 'ended';
  return hasRunOut || Date.parse(expirationDate ?? '') < Date.now() ? 'over' : 'runs';
}
