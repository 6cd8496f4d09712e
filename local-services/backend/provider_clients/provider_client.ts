import type * as Api from '#api/index.ts';
import type { PlaylistSize, ShorterSize } from '#text/provider_answer.ts';

export interface ProviderAddress {
  type: Api.PlaylistType;
  url: string;
  username?: string | undefined;
  password?: string | undefined;
  macAddress?: string | undefined;
}

/** Differs once the viewer has changed the address or the login. */
export const providerKey = ({ type, url, username, password, macAddress }: ProviderAddress) =>
  JSON.stringify([type, url, username, password, macAddress]);

/** What the provider itself says about an account. */
export interface ProviderState {
  status: 'ONLINE' | 'OFFLINE' | 'WARNING';
  /** Why it is not online, as a code that clients know. */
  statusReason?: string | undefined;
  /** A code that clients translate for the viewer. */
  message?: string | undefined;
  expirationDate?: string;
  liveUrlFormat?: Api.LiveFormat;
  maxConnections?: number;
  /** How long the provider took, if the check has then asked for more. */
  responseTime?: number;
}
export interface ListCounts {
  channelCount: number;
  movieCount: number;
  seriesCount: number;
}
export const COUNT_OF = { movie: 'movieCount', tv: 'seriesCount' } as const;
/** How many entries a list has, or that the provider refuses the list, which is an answer, too. */
export type ListAnswer = number | 'refused';
/** What a reading of a provider's lists has found. A list that did not come whole is missing. */
export interface ListsRead extends Partial<Record<keyof ListCounts, ListAnswer>> {
  /** Of an M3U list. */
  listSize?: PlaylistSize;
}
/** What is known of the size of an M3U list. */
export interface KnownList {
  listSize?: PlaylistSize;
  /** The latest answer that was much shorter: it replaces the known list when it comes again. */
  shorterList?: ShorterSize | undefined;
}
/** An M3U list came that was much shorter than the known one, and may be only a part of it. */
export class ShorterList extends Error {
  constructor(readonly size: ShorterSize) {
    super('The provider broke off its list');
  }
}
/** A film or series as the provider lists it. */
export interface ListedTitle {
  kind: 'movie' | 'tv';
  name: string;
  /** The film's stream id or the series id, when the provider has one that devices use too. */
  streamId?: string | undefined;
  tmdbId?: number | undefined;
  extension?: string | undefined;
  /** The language that its category names. Many names say none. */
  categoryLanguage?: string | undefined;
  /** When the provider added it, in seconds since 1970. */
  added?: number | undefined;
  address?: string | undefined;
  isAdult?: boolean | undefined;
  /** Too much to be kept for every title of a long list. */
  looks?: TitleLooks | undefined;
}
/** What a provider tells of a title apart from its name. */
export interface TitleLooks {
  /** The names of its categories, the main one first. Empty for one that the provider does not name. */
  categories: readonly string[];
  /** By which devices know them, in the same order. */
  categoryIds: readonly string[];
  picture?: string | undefined;
  backdrop?: string | undefined;
  /** Out of 10. */
  rating?: number | undefined;
  year?: number | undefined;
  genre?: string | undefined;
  plot?: string | undefined;
  /** The cast and the director. */
  people?: string | undefined;
  minutes?: number | undefined;
}
export interface ReadOptions {
  /** By default both. */
  kinds?: readonly ListedTitle['kind'][];
  /** Called with the categories of a list before its titles come, also with those that have none. */
  onCategories?: (kind: ListedTitle['kind'], categories: readonly { id: string; name: string }[]) => void;
}
export interface CheckOptions {
  /** The provider has said that the account is over. Only what it serves proves the contrary. */
  hasEnded?: boolean;
}
export interface ProviderClient {
  /**
   * Reads the lists of films and series once. Yields their titles in batches, and returns what became of each list.
   * Throws when none came. Portals are too slow for it.
   */
  titles?(options?: ReadOptions & { isNew?: boolean }): AsyncGenerator<ListedTitle[], ListsRead>;
  /** Only for providers that do not count their channels along with the titles. Throws when the list breaks off. */
  countChannels?(): Promise<ListAnswer>;
  /** Only for providers whose titles are not read: asks how many entries each list has. */
  count?(): Promise<Partial<ListCounts>>;
  check(options?: CheckOptions): Promise<ProviderState>;
}

export const UNREACHABLE: ProviderState = {
  status: 'OFFLINE',
  statusReason: 'unreachable',
  message: 'PLAYLIST_UNREACHABLE',
};
/** Something else answers at the address, such as a web page. */
export const NO_LIST: ProviderState = {
  status: 'OFFLINE',
  statusReason: 'no_playlist',
  message: 'PLAYLIST_NOT_A_LIST',
};
export const REFUSED: ProviderState = {
  status: 'OFFLINE',
  statusReason: 'auth_failed',
  message: 'PLAYLIST_LOGIN_REFUSED',
};

/** Many providers refuse a list that they are sending already, or have sent a minute ago, as they do with a wrong login. */
export const REFUSED_LIST: ProviderState = { ...UNREACHABLE, message: 'PLAYLIST_LIST_REFUSED' };

/** Some lists name pictures that only the provider has. */
export const pictureAddress = (text = '') => (/^https?:\/\//i.test(text) ? text : undefined);
