import type { Aliases, DateTime, Int, Maybe } from './contract.ts';
import type { DeviceGuideWish } from './live.ts';

/**
 * Sports are optional: a backend without them answers 404 with the code NOT_FOUND, and devices leave those
 * calls alone for half an hour. For a single unknown match or follow, use another code.
 */
export interface SportsEvent extends Aliases<'league' | 'competitionLogoUrl' | 'candidates'> {
  /** That of a match in the calendar is "cal:" and its id there. */
  id: string;
  /**
   * football, basketball, ice_hockey, american_football, baseball, tennis,
   * motorsport, rugby, combat … or other
   */
  sport?: Maybe<string>;
  /** Not needed where `teams` names both. */
  title?: Maybe<string>;
  /** Devices look for a team without a badge through `/follows/search`. */
  teams: {
    home?: Maybe<string>;
    away?: Maybe<string>;
    homeBadgeUrl?: Maybe<string>;
    awayBadgeUrl?: Maybe<string>;
  };
  status: 'scheduled' | 'soon' | 'tonight' | 'live' | 'finished';
  startsAt?: Maybe<DateTime>;
  endsAt?: Maybe<DateTime>;
  /** From 0 to 1. */
  progress?: Maybe<number>;
  minute?: Maybe<Int>;
  competitionLabel?: Maybe<string>;
  competition?: Maybe<{ name?: Maybe<string>; leagueId?: Maybe<string>; logoUrl?: Maybe<string> }>;
  /** Other names of the competition, by language. */
  labels?: Maybe<Record<string, EventLabels>>;
  channels: EventChannel[];
  broadcast?: Maybe<Broadcast>;
  liveScore?: Maybe<Score>;
  /** When it has ended. */
  scores?: Maybe<Score>;
}
export interface EventLabels {
  competition?: Maybe<string>;
  detail?: Maybe<string>;
}
export interface EventChannel extends Aliases<'isReplay'> {
  streamId: Int;
  name: string;
  quality?: Maybe<string>;
  replay?: Maybe<boolean>;
}
export interface Score extends Aliases<'score'> {
  home?: Maybe<Int>;
  away?: Maybe<Int>;
  minute?: Maybe<Int>;
  status?: Maybe<string>;
}
/** Where a match can be watched. */
export interface Broadcast extends Aliases<'channel'> {
  status: 'confirmed' | 'likely' | 'to_confirm' | 'unavailable_in_playlist' | 'unknown';
  channels: EventChannel[];
  /** Broadcasters that the playlist lacks. */
  missing: string[];
  /** Names that the device looks for in the playlist itself. */
  candidates: BroadcastCandidate[];
  reason?: Maybe<string>;
}
export interface BroadcastCandidate {
  name: string;
  country?: Maybe<string>;
  source?: Maybe<string>;
  confidence?: Maybe<number>;
}

export interface Follow {
  /** A favourite team appears as "legacy:team:" and its id. */
  id: string;
  legacy: boolean;
  entityType: 'team' | 'competition' | 'player';
  sport: string;
  source: string;
  externalId?: Maybe<string>;
  name: string;
  badgeUrl?: Maybe<string>;
  /** False when the backend will never know of its matches, so that the agenda can say why it stays empty. */
  hasSchedule?: Maybe<boolean>;
  settings: FollowSettings;
  meta: {
    leagueId?: Maybe<string>;
    leagueName?: Maybe<string>;
    teamId?: Maybe<string>;
    teamName?: Maybe<string>;
  };
}
export interface FollowSettings {
  /** Minutes, or null for no alert. */
  alertBefore: Int | null;
  alertStart: boolean;
  finalScore: boolean;
}
/** Something that can be followed. */
export interface FollowSuggestion
  extends Pick<Follow, 'entityType' | 'sport' | 'source' | 'name' | 'badgeUrl' | 'meta'> {
  externalId: string;
  /** Two letters. */
  country?: Maybe<string>;
  label?: Maybe<string>;
  followed: boolean;
  followId?: Maybe<string>;
  reason?: Maybe<{
    code: 'watched_channel' | 'related_follow' | 'viewer_country';
    channel?: Maybe<string>;
    follow?: Maybe<string>;
  }>;
}

export interface Agenda extends Aliases<'liveDeviceEpg'> {
  /** Clients put the events into groups of their own, by the viewer's clock. */
  buckets: { key?: Maybe<Bucket>; events: AgendaEvent[] }[];
  suggestions: AgendaSuggestion[];
  deviceEpg?: Maybe<DeviceGuideWish>;
}
export type Bucket = 'today' | 'tonight' | 'tomorrow' | 'this_week' | 'this_weekend' | 'later';
export interface AgendaEvent extends SportsEvent {
  bucket?: Maybe<Bucket>;
  localTime?: Maybe<string>;
  followedBy: FollowedBy[];
}
export interface FollowedBy {
  name: string;
  followId?: Maybe<string>;
  entityType: Follow['entityType'];
}
/** A film or series of the coming weeks. */
export interface AgendaSuggestion {
  id: string;
  /** SERIES, EPISODE, or else a film. */
  type: string;
  title: string;
  date?: Maybe<string>;
  tmdbId?: Maybe<Int>;
  posterPath?: Maybe<string>;
}

export interface MatchDetail extends Aliases<'round'> {
  id: string;
  venue?: Maybe<string>;
  referee?: Maybe<string>;
  kickoff?: Maybe<DateTime>;
  competition?: Maybe<{ name?: Maybe<string>; round?: Maybe<string>; logoUrl?: Maybe<string> }>;
  /** "W", "D" and "L" of the last matches, at most five. */
  form?: Maybe<{ home: string[]; away: string[] }>;
  /** Why the profile sees it: "followed_team", "followed_player" or "followed_competition", with its name. */
  why: { code?: Maybe<string>; name: string }[];
  broadcast?: Maybe<Broadcast>;
  score?: Maybe<{ home: Int; away: Int }>;
  minute?: Maybe<Int>;
}

/** Two letters, and a name such as "Europe/Paris". */
interface Place {
  country: string;
  tz: string;
}

export interface SportsCalls {
  /** The matches of what the profile follows, for a week if no dates are given. */
  'GET /agenda': {
    query: Place & { playlistId?: string; from?: DateTime; to?: DateTime };
    data: Agenda;
  };
  /** What the playlist shows now and in the next hours. */
  'GET /live/events': {
    query: Place & { playlistId: string };
    data: { events: SportsEvent[]; deviceEpg?: Maybe<DeviceGuideWish> } & Aliases<'liveDeviceEpg'>;
  };
  'GET /live/broadcast': {
    query: Place & { eventId: string; playlistId: string };
    data: { broadcast: Broadcast };
  };
  'GET /live/match/:id': { query: Place & { playlistId?: string }; data: MatchDetail };
  'GET /follows': { data: { follows: Follow[] } };
  /** 200 when it was followed already. */
  'POST /follows': {
    body: Pick<FollowSuggestion, 'sport' | 'source' | 'externalId' | 'name' | 'badgeUrl' | 'country'> & {
      entityType: string;
      meta?: Follow['meta'];
    };
    data: { follow: Follow };
    status: 200 | 201;
  };
  /** Only what changes is sent. */
  'PATCH /follows/:id': { body: { settings: Partial<FollowSettings> }; data: { follow: Follow } };
  'DELETE /follows/:id': object;
  'GET /follows/search': { query: { q: string }; data: { results: FollowSuggestion[] } };
  'GET /follows/suggestions': { query: { country: string }; data: { suggestions: FollowSuggestion[] } };
  /**
   * A picture of one of the sports image hosts, for devices that may not load it
   * from there. It needs no token.
   */
  'GET /proxy/image': { query: { url: string }; response: 'an image' };
}
