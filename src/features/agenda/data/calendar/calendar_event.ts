import type * as Api from '#api/index.ts';
import { objectsOf, positiveIntOf, rowOf, textOf, timeOf, wholeNumberOf } from '#core/read_values.ts';

const WIRE_TYPES = {
  match: 'MATCH',
  movieRelease: 'MOVIE_RELEASE',
  seriesEpisode: 'SERIES_EPISODE',
  starAppearance: 'STAR_APPEARANCE',
  custom: 'CUSTOM',
} as const;
export type EventType = keyof typeof WIRE_TYPES;

export type EventMetadata = Readonly<ReturnType<typeof readMetadata>>;

/** One entry of a profile's calendar: a match, a release, an episode, or a title with a favourite actor. */
export interface CalendarEvent {
  readonly id: string;
  readonly eventType: EventType;
  readonly title: string;
  readonly description: string | null;
  /** Milliseconds since 1970. */
  readonly eventDate: number;
  /** The date as it was sent. A release belongs to the day written here, whatever the device's time zone. */
  readonly eventDateText: string;
  readonly metadata: EventMetadata;
  /** The viewer's favourite stars who appear in the title. */
  readonly starNames: readonly string[];
  /** Minutes between the notification and the event. */
  readonly notifyBefore: number;
  readonly hasNotified: boolean;
  readonly isAvailableInPlaylist: boolean;
  /** The names of the broadcasters, as the backend writes them. */
  readonly iptvChannels: readonly string[];
  readonly tmdbId: number | null;
  readonly matchingStatus: string | null;
  readonly playlistName: string | null;
  readonly streamId: number | null;
  readonly favoriteTeamName: string | null;
}

function parseEventType(value: unknown): EventType {
  const wire = textOf(value)?.toUpperCase();
  return (Object.keys(WIRE_TYPES) as EventType[]).find((type) => WIRE_TYPES[type] === wire) ?? 'custom';
}

/** Accepts keys in snake case and in camel case. Returns null for an event without an id or a valid date. */
export function calendarEventFromJson(json: unknown): CalendarEvent | null {
  const row: Api.Unread<Api.CalendarEvent> = rowOf(json);
  const id = textOf(row.id);
  const eventDateText = textOf(row.event_date ?? row.eventDate) ?? '';
  const eventDate = timeOf(eventDateText);
  if (!id || eventDate === null) return null;
  const availability: Api.Unread<Api.CalendarEvent['availability']> = rowOf(row.availability);
  const team: Api.Unread<Api.CalendarEvent['favoriteTeam']> = rowOf(row.favoriteTeam ?? row.favorite_team);
  const channels = row.iptv_channels ?? row.iptvChannels;
  const metadata = readMetadata(rowOf(row.metadata));
  return {
    id,
    eventType: parseEventType(row.event_type ?? row.eventType),
    title: textOf(row.title) ?? '',
    description: textOf(row.description),
    eventDate,
    eventDateText,
    metadata,
    starNames: metadata.starName ? [metadata.starName] : [],
    notifyBefore: wholeNumberOf(row.notify_before ?? row.notifyBefore) ?? 60,
    hasNotified: (row.has_notified ?? row.hasNotified) === true,
    isAvailableInPlaylist: (row.is_available_in_playlist ?? row.isAvailableInPlaylist) === true,
    iptvChannels: (Array.isArray(channels) ? channels : [row.iptv_channel ?? row.iptvChannel]).flatMap(
      (name) => textOf(name) ?? [],
    ),
    tmdbId: positiveIntOf(row.tmdbId ?? row.tmdb_id),
    matchingStatus: textOf(availability.status),
    playlistName: textOf(availability.source),
    streamId: wholeNumberOf(availability.streamId),
    favoriteTeamName: textOf(team.team_name ?? team.teamName),
  };
}

export const readCalendarEvents = (rows: unknown) =>
  objectsOf(rows).flatMap((row) => calendarEventFromJson(row) ?? []);

/** The form in which events are cached. `calendarEventFromJson` reads it back. */
export function calendarEventToJson(event: CalendarEvent) {
  const { eventDateText, matchingStatus, playlistName, streamId, favoriteTeamName, ...rest } = event;
  return {
    ...rest,
    eventType: WIRE_TYPES[event.eventType],
    eventDate: eventDateText,
    availability: { status: matchingStatus, source: playlistName, streamId },
    favoriteTeam: { teamName: favoriteTeamName },
  };
}

function readMetadata(row: Api.Unread<Api.CalendarEvent['metadata']>) {
  const text = (key: keyof typeof row) => textOf(row[key]);
  const whole = (key: keyof typeof row) => wholeNumberOf(row[key]);
  return {
    homeTeam: text('homeTeam'),
    awayTeam: text('awayTeam'),
    homeTeamLogo: text('homeTeamLogo'),
    awayTeamLogo: text('awayTeamLogo'),
    homeScore: whole('homeScore'),
    awayScore: whole('awayScore'),
    /** Such as "1H", "HT" or "FT". */
    matchStatus: text('matchStatus'),
    isHomeMatch: row.isHomeMatch === true,
    league: text('league'),
    /** The competition's picture. */
    thumbnail: text('thumbnail'),
    venue: text('venue'),
    city: text('city'),
    favoritePlayers: objectsOf(row.favoritePlayers).map((player: Api.Unread<Api.PlayerInMatch>) => ({
      playerName: textOf(player.playerName),
      playerTeamName: textOf(player.playerTeamName),
    })),

    /** Why the event is in the calendar: "favorite", "reminder", "recommendation" or "trending_upcoming". */
    source: text('source') ?? 'favorite',
    posterUrl: text('posterUrl'),
    posterPath: text('posterPath'),
    backdropPath: text('backdropPath'),
    contentType: text('contentType'),
    /** The release from which the predicted date counts: "cinema" or "streaming". */
    delaySource: text('delaySource'),
    delayDays: whole('delayDays'),
    originalReleaseDate: text('originalReleaseDate'),
    seriesName: text('seriesName'),
    seasonNumber: whole('seasonNumber'),
    episodeNumber: whole('episodeNumber'),
    starName: text('starName'),
    character: text('character'),
    actorTmdbId: text('actorTmdbId'),
    actorName: text('actorName'),
  };
}
