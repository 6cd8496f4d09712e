import type { Aliases, DateTime, Int, Maybe } from './contract.ts';

/**
 * A person of the household. Favourites, progress, the calendar and the active
 * playlist are each profile's own.
 */
export interface Profile {
  id: string;
  userId: string;
  name: string;
  avatarUrl?: Maybe<string>;
  avatarId?: Maybe<string>;
  isMain: boolean;
  activePlaylistId?: Maybe<string>;
  /** Its place among the profiles. */
  position: Int;
  createdAt?: Maybe<DateTime>;
  trackPreferences: TrackPreferences;
}

/** Chosen languages by title: "series:ID" or "movie:ID". */
export type TrackPreferences = Record<string, TrackChoice>;
export interface TrackChoice {
  audioLang?: Maybe<string>;
  audioTitle?: Maybe<string>;
  subLang?: Maybe<string>;
  subTitle?: Maybe<string>;
  subEnabled?: boolean;
  /** Subtitles that were downloaded for the title. */
  extSubLang?: Maybe<string>;
  extSubFileId?: Maybe<Int>;
  /** The film or episode that they belong to, in the client's own words. */
  extSubScopeKey?: Maybe<string>;
}

export interface Avatar extends Aliases<'url'> {
  id: string;
  name: string;
  imageUrl: string;
}

/** Ids of the categories that a profile does not want to see. */
export interface HiddenCategories {
  live: string[];
  movies: string[];
  series: string[];
  /**
   * The same categories by their names, because providers give the ids away. A backend that keeps them always sends the
   * member, be it empty. Others get no names: a strict one could refuse the ids with them.
   */
  names?: { [Kind in HiddenKind]?: HiddenNames };
}
export type HiddenKind = 'live' | 'movies' | 'series';
/** What a device has sent last with names. */
export interface HiddenNames {
  categories: HiddenCategory[];
  /** The ids that came with them. Devices without names have changed the list of ids alone since. */
  categoryIds: string[];
}
export interface HiddenCategory {
  /** Null as long as no list has told it. */
  name: Maybe<string>;
  /** Those that it had last; none if the list lacks it and another category has them now. */
  ids: string[];
  /**
   * What the provider calls the category since. It counts in lists that lack the first name, and has an entry of its own
   * as well, for clients that don't know this member.
   */
  renamed?: Maybe<string>;
}

export interface ProfileCalls {
  'GET /profiles': { data: Profile[] };
  'POST /profiles': { body: { name: string; avatarId?: Maybe<string> }; data: Profile; status: 201 };
  /**
   * The profile that was chosen last on any device, or that of the request. Clients ask when they start, and to log a
   * difference. It never changes who sits in front of a device.
   */
  'GET /profiles/active': { data: Profile };
  /** By the name of their group, in the language of the request. */
  'GET /profiles/avatars': {
    data: { avatars: Record<string, Avatar[]> };
  };
  /**
   * Only what has changed is sent. Track preferences are merged by key, and an empty
   * choice forgets the stored one.
   */
  'PUT /profiles/:id': {
    body: {
      name?: Maybe<string>;
      avatarId?: Maybe<string>;
      activePlaylistId?: Maybe<string>;
      trackPreferences?: Maybe<TrackPreferences>;
    };
    data: Profile;
  };
  'DELETE /profiles/:id': object;
  'PUT /profiles/:id/set-active': { data: Profile };
  'GET /profiles/:id/hidden-categories': { query: { playlistId: string }; data: HiddenCategories };
  /** Replaces the list of one kind. */
  'PUT /profiles/:id/hidden-categories': {
    body: { playlistId: string; kind: HiddenKind; categoryIds: string[]; names?: HiddenCategory[] };
    data: HiddenCategories;
  };
}
