import type { Aliases, DateTime, Int, Maybe } from './contract.ts';
import type { Team } from './library.ts';

export interface Calendar {
  events: CalendarEvent[];
  /** Such as "Europe/Paris". */
  timezone: string;
  utcOffsetMinutes: Int;
  tvCountryCode?: Maybe<string>;
  /**
   * Comes if some titles could not be looked up: how the ids of all events begin that the profile's reminders and
   * favourites can have. The device keeps those that it knows, and asks again after a pause.
   */
  followed?: Maybe<string[]>;
}

/** Something that the profile waits for: a match, a release, an episode, or a film with a favourite actor. */
export interface CalendarEvent extends Aliases<OtherEventName> {
  id: string;
  userId?: string;
  eventType: 'MATCH' | 'MOVIE_RELEASE' | 'SERIES_EPISODE' | 'STAR_APPEARANCE' | 'CUSTOM';
  title: string;
  description?: Maybe<string>;
  /** A kick-off is an instant. A release is a day, written as its midnight in UTC. */
  eventDate: DateTime;
  /** Minutes between the notification and the event. */
  notifyBefore: Int;
  hasNotified?: Maybe<boolean>;
  notifiedAt?: Maybe<DateTime>;
  isAvailableInPlaylist?: Maybe<boolean>;
  /** Names of the channels that show a match. */
  iptvChannels?: string[];
  isActive?: boolean;
  createdAt?: Maybe<DateTime>;
  updatedAt?: Maybe<DateTime>;
  tmdbId?: Maybe<string>;
  /** MATCHED: the playlist has the title. */
  availability?: Maybe<{ status?: Maybe<string>; source?: Maybe<string>; streamId?: Maybe<string> }>;
  favoriteTeam?: Maybe<Partial<Team>>;
  favoritePlayer?: Maybe<{ id: string; playerName: string; playerPhoto?: Maybe<string>; sport: string }>;
  favoriteStar?: Maybe<{ id: string; starName: string; starPhoto?: Maybe<string>; starType?: Maybe<string> }>;
  metadata?: Maybe<MatchFacts & ReleaseFacts>;
}
type OtherEventName =
  | 'event_type'
  | 'event_date'
  | 'notify_before'
  | 'has_notified'
  | 'is_available_in_playlist'
  | 'iptv_channels'
  | 'iptv_channel'
  | 'iptvChannel'
  | 'tmdb_id'
  | 'favorite_team';
export interface MatchFacts {
  homeTeam?: Maybe<string>;
  awayTeam?: Maybe<string>;
  homeTeamLogo?: Maybe<string>;
  awayTeamLogo?: Maybe<string>;
  homeScore?: Maybe<Int>;
  awayScore?: Maybe<Int>;
  /** 1H, HT, 2H, ET, BT, P or LIVE while it runs, FT after its end. */
  matchStatus?: Maybe<string>;
  isHomeMatch?: Maybe<boolean>;
  league?: Maybe<string>;
  thumbnail?: Maybe<string>;
  venue?: Maybe<string>;
  city?: Maybe<string>;
  favoritePlayers?: Maybe<PlayerInMatch[]>;
}
export interface PlayerInMatch {
  playerName: string;
  playerTeamName?: Maybe<string>;
}
export interface ReleaseFacts {
  source?: Maybe<'favorite' | 'reminder' | 'recommendation' | 'trending_upcoming'>;
  /** A complete address. */
  posterUrl?: Maybe<string>;
  posterPath?: Maybe<string>;
  backdropPath?: Maybe<string>;
  /** "movie" for a film. */
  contentType?: Maybe<string>;
  /** How long the playlist usually takes after a release of this kind. The event's date includes it. */
  delaySource?: Maybe<'cinema' | 'streaming'>;
  delayDays?: Maybe<Int>;
  originalReleaseDate?: Maybe<string>;
  seriesName?: Maybe<string>;
  seasonNumber?: Maybe<Int>;
  episodeNumber?: Maybe<Int>;
  starName?: Maybe<string>;
  character?: Maybe<string>;
  actorTmdbId?: Maybe<Int>;
  actorName?: Maybe<string>;
}

interface ReminderKey {
  tmdbId: Int;
  mediaType: 'movie' | 'series';
}
export interface Lineups {
  available: boolean;
  status?: Maybe<'probable' | 'official' | 'final'>;
  lineups?: Maybe<{ home?: Maybe<Lineup>; away?: Maybe<Lineup> }>;
  message?: Maybe<string>;
}
export interface Lineup {
  teamName: string;
  teamLogo?: Maybe<string>;
  formation?: Maybe<string>;
  coach?: Maybe<string>;
  startingXI: LineupPlayer[];
  substitutes: LineupPlayer[];
}
export interface LineupPlayer {
  name: string;
  number?: Maybe<Int>;
  /** G, D, M or F. */
  position?: Maybe<string>;
}

export interface CalendarCalls {
  'GET /calendar': { query: { limit?: Int; daysAhead?: Int; includePastDays?: Int }; data: Calendar };
  'GET /calendar/today': { data: { events: CalendarEvent[] } };
  'PUT /calendar/:id': { body: { notifyBefore: Int }; data: CalendarEvent };
  /** 400 or 404: there are none. */
  'GET /calendar/:id/lineups': { data: Lineups };
  /** Looks for new events, for scores, and for the channels that show the matches. */
  'POST /calendar/sync': {
    body: { forceRefreshTv: boolean };
    data: { eventsCreated?: Maybe<Int>; eventsUpdated?: Maybe<Int> };
  };
  'POST /calendar/refresh-live': { data: { matchesChecked?: Maybe<Int>; matchesUpdated: Int } };
  'POST /calendar/refresh-channels': { data: { updated?: Maybe<Int>; total?: Maybe<Int> } };

  /** The viewer wants to know when a title arrives. The reminder is an event of the calendar too. */
  'GET /calendar/reminders': { query: ReminderKey; data: { on: boolean } };
  'POST /calendar/reminders': {
    body: ReminderKey & { title: string; releaseDate?: Maybe<string>; poster?: Maybe<string> };
    data: { on: boolean };
  };
  'DELETE /calendar/reminders': { body: ReminderKey; data: { on: boolean } };
  /** A device has found the title in the playlist. */
  'POST /calendar/reminders/found': {
    body: { eventId: string; streamId: string; playlistName?: Maybe<string> };
  };
}
