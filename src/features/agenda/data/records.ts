import type * as Api from '#api/index.ts';

/** What the sports service describes. Times are milliseconds since 1970, and a missing value is null. */

export interface EventChannel {
  readonly name: string;
  /** Valid only in the playlist that the event was requested for. */
  readonly streamId: number;
  readonly quality: string | null;
  /** Guessed on this device from a broadcaster's name. */
  readonly probable: boolean;
  readonly replay: boolean;
}

export type BroadcastStatus = 'confirmed' | 'likely' | 'toConfirm' | 'unavailable' | 'unknown';

export interface BroadcastCandidate {
  readonly name: string;
  readonly country: string | null;
  readonly confidence: number | null;
  /** The backend has found it in the playlist, under this name. */
  readonly isInPlaylist?: boolean;
}

export interface Broadcast {
  readonly status: BroadcastStatus;
  readonly channels: readonly EventChannel[];
  /** Broadcasters of the event that the playlist lacks. */
  readonly missing: readonly string[];
  /** Broadcasters that the device looks for in the playlist itself. */
  readonly candidates: readonly BroadcastCandidate[];
  readonly reason: string | null;
}

export interface LiveScore {
  readonly home: number | null;
  readonly away: number | null;
  readonly minute: number | null;
  readonly status: string | null;
}

export interface SportsEvent {
  readonly id: string;
  readonly sport: string | null;
  readonly title: string;
  readonly home: string | null;
  readonly away: string | null;
  /** "scheduled", "soon", "tonight", "live" or "finished". */
  readonly status: string;
  readonly startsAt: number | null;
  readonly endsAt: number | null;
  readonly progress: number | null;
  readonly minute: number | null;
  readonly competitionLabel: string | null;
  readonly leagueId: string | null;
  readonly homeBadgeUrl: string | null;
  readonly awayBadgeUrl: string | null;
  readonly competitionLogoUrl: string | null;
  /** Texts by language code; read them with `localizedText`. */
  readonly labels: Readonly<Record<string, Api.Unread<Api.EventLabels>>>;
  readonly channels: readonly EventChannel[];
  readonly broadcast: Broadcast | null;
  readonly liveScore: LiveScore | null;
  /** The final or latest score. */
  readonly scores: LiveScore | null;
}

export interface FollowedBy {
  readonly name: string;
  readonly followId: string | null;
  readonly entityType: string;
}

export interface AgendaEntry {
  readonly event: SportsEvent;
  /** The follows that put the event on the agenda. */
  readonly followedBy: readonly FollowedBy[];
}

export interface AgendaSuggestion {
  readonly id: string;
  readonly type: string;
  readonly title: string;
  readonly date: number | null;
  readonly tmdbId: number | null;
  readonly posterPath: string | null;
}

export interface Agenda {
  readonly entries: readonly AgendaEntry[];
  readonly suggestions: readonly AgendaSuggestion[];
}

export interface FollowSettings {
  /** Minutes before kick-off, or null for no alert. */
  readonly alertBefore: number | null;
  readonly alertStart: boolean;
  readonly finalScore: boolean;
}

export interface FollowEntity {
  readonly id: string;
  /** Mirrors a favourite team. Its id is "legacy:team:" followed by the favourite's id. */
  readonly legacy: boolean;
  /** "team", "competition" or "player". */
  readonly entityType: string;
  readonly sport: string;
  readonly source: string;
  readonly externalId: string | null;
  readonly name: string;
  readonly badgeUrl: string | null;
  readonly settings: FollowSettings;
  readonly leagueName: string | null;
  readonly teamName: string | null;
  /** False when the backend says that it will never know of its matches. */
  readonly hasSchedule: boolean;
}

export interface FollowSuggestion {
  readonly entityType: string;
  readonly sport: string;
  readonly source: string;
  readonly externalId: string;
  readonly name: string;
  readonly badgeUrl: string | null;
  readonly country: string | null;
  readonly label: string | null;
  readonly meta: Readonly<Record<string, unknown>>;
  readonly followed: boolean;
  readonly followId: string | null;
  readonly reason: {
    readonly code: string | null;
    readonly channel: string | null;
    readonly follow: string | null;
  } | null;
}

export type FormResult = 'W' | 'D' | 'L';

export interface MatchDetail {
  readonly venue: string | null;
  readonly round: string | null;
  readonly referee: string | null;
  readonly kickoff: number | null;
  readonly competitionName: string | null;
  readonly competitionLogoUrl: string | null;
  readonly homeForm: readonly FormResult[];
  readonly awayForm: readonly FormResult[];
  /** The names of the follows that put the match on the agenda. */
  readonly followed: readonly string[];
  readonly broadcast: Broadcast | null;
  readonly score: LiveScore | null;
  readonly minute: number | null;
}

/** The live highlight of the home. */
export interface AgendaHighlight {
  readonly reason: string;
  readonly event: SportsEvent;
  readonly keepUntil: number | null;
}

/** One item of the home's "tonight" list. */
export type TonightEpisode = { readonly id: string; readonly startsAt: number | null } & (
  | { readonly kind: 'live_event' | 'agenda'; readonly event: SportsEvent }
  | {
      readonly kind: 'episode';
      readonly title: string | null;
      readonly seriesName: string | null;
      readonly tmdbId: number | null;
      readonly seasonNumber: number | null;
      readonly episodeNumber: number | null;
      readonly posterPath: string | null;
      readonly isAvailableInPlaylist: boolean;
    }
);

/** Wraps an event that comes from elsewhere than the agenda, for views that take an entry. */
export const entryOfEvent = (event: SportsEvent): AgendaEntry => ({ event, followedBy: [] });
