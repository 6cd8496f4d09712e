import { startOfDay } from '#core/days.ts';
import { timeOf, wholeNumberOf } from '#core/read_values.ts';
import type { TitleKind } from '#core/titles.ts';
import type { ArtworkUrls } from '#features/metadata';
import type { CalendarEvent, EventType } from './calendar/calendar_event.ts';
import { isEventMatched, titleKindOfEvent } from './calendar/event_state.ts';
import { firstOfEach } from './event_presentation.ts';
import type { AgendaSuggestion } from './records.ts';

export type AgendaVodKind = 'episode' | 'movie' | 'star';

/** A film, an episode or a star's appearance on the agenda. */
export interface CalendarAgendaItem {
  readonly id: string;
  readonly kind: AgendaVodKind;
  readonly titleKind: TitleKind;
  /** For an episode, the name of its series. */
  readonly title: string;
  readonly season: number | null;
  readonly episode: number | null;
  readonly date: number;
  readonly posterUrl: string | null;
  /** The playlist holds the title. */
  readonly available: boolean;
  readonly streamId: number | null;
  /** The name of the playlist that holds it. */
  readonly playlistName: string | null;
  readonly tmdbId: number | null;
  readonly recommendation: boolean;
  readonly reminder: boolean;
  readonly starNames: readonly string[];
  /** Null when several stars appear in the title. */
  readonly actorTmdbId: number | null;
  /** It entered the playlist within the last seven days. */
  readonly isNew: boolean;
  readonly description: string | null;
}

type Artwork = Pick<ArtworkUrls, 'tmdb'>;

const KINDS: Partial<Record<EventType, AgendaVodKind>> = {
  seriesEpisode: 'episode',
  movieRelease: 'movie',
  starAppearance: 'star',
};
const NEW_FOR_DAYS = 7;

/** Titles have a day but no hour. At noon they count neither as tonight nor as the night before. */
const noonOf = (time: number) => new Date(time).setHours(12, 0, 0, 0);

/** Returns null for matches, custom events and titles that are merely popular. */
export function calendarAgendaItemFrom(event: CalendarEvent, artwork: Artwork): CalendarAgendaItem | null {
  const { metadata } = event;
  const kind = KINDS[event.eventType];
  if (!kind || metadata.source === 'trending_upcoming') return null;
  const available = isEventMatched(event);
  const reminder = metadata.source === 'reminder';
  return {
    id: event.id,
    kind,
    titleKind: titleKindOfEvent(event),
    title: metadata.seriesName ?? event.title.replace(/\s*-\s*S\d+E\d+\s*$/, ''),
    season: metadata.seasonNumber,
    episode: metadata.episodeNumber,
    date: noonOf(timeOf(event.eventDateText.slice(0, 10)) ?? event.eventDate),
    posterUrl: artwork.tmdb(
      metadata.posterUrl?.startsWith('http') ? metadata.posterUrl : metadata.posterPath,
      'w300',
    ),
    available,
    streamId: event.streamId,
    playlistName: event.playlistName,
    tmdbId: event.tmdbId,
    recommendation: metadata.source === 'recommendation',
    reminder,
    starNames: event.starNames,
    actorTmdbId: wholeNumberOf(metadata.actorTmdbId),
    isNew: false,
    description: event.description,
  };
}

/** Reads a catalogue's "added", which is either seconds since 1970 or a date. */
export function playlistAddedDate(added: string | null) {
  const seconds = wholeNumberOf(added);
  return seconds !== null && seconds > 0 ? seconds * 1000 : timeOf(added);
}

/** Null when the playlist lacks the title. */
export type PlaylistLookup = (item: CalendarAgendaItem) => { addedAt: number | null } | null;

/** Corrects the backend's idea of what is available by the playlist's own catalogue. */
export function applyPlaylistAvailability(
  items: readonly CalendarAgendaItem[],
  lookup: PlaylistLookup,
  now: number,
) {
  const weekLimit = startOfDay(now, -NEW_FOR_DAYS);
  return items.flatMap((item): CalendarAgendaItem[] => {
    if (item.recommendation || item.kind === 'star') return [item];
    const found = item.kind === 'movie' || item.reminder ? lookup(item) : null;
    if (!found && !item.available) return [item];
    const addedAt = found?.addedAt ?? null;
    if (addedAt !== null && addedAt < weekLimit && !item.reminder) return [];
    if (item.date <= now) return [{ ...item, available: true }];
    const isNew = addedAt !== null && addedAt >= weekLimit;
    return [{ ...item, available: true, isNew, date: noonOf(isNew && addedAt < now ? addedAt : now) }];
  });
}

/** The calendar's recommendations and then the agenda's, each title once. */
export function agendaSuggestionItems(
  suggestions: readonly AgendaSuggestion[],
  items: readonly CalendarAgendaItem[],
  artwork: Artwork,
  now: number,
) {
  const suggested = suggestions.map(
    ({ id, type, title, date, tmdbId, posterPath }): CalendarAgendaItem => ({
      id: `sugg:${id}`,
      ...(/series|episode/i.test(type)
        ? { kind: 'episode', titleKind: 'series' }
        : { kind: 'movie', titleKind: 'movie' }),
      title,
      season: null,
      episode: null,
      date: date ?? now,
      posterUrl: artwork.tmdb(posterPath, 'w300'),
      available: false,
      streamId: null,
      playlistName: null,
      tmdbId,
      recommendation: true,
      reminder: false,
      starNames: [],
      actorTmdbId: null,
      isNew: false,
      description: null,
    }),
  );
  const all = [...items.filter(({ recommendation }) => recommendation), ...suggested];
  return firstOfEach(all, (item) =>
    item.tmdbId === null ? item : `${item.kind === 'episode'} ${item.tmdbId}`,
  );
}
