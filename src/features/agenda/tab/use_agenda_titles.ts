import { useMemo } from 'react';
import { type CatalogueMatcher, entryOf, useCatalogueMatcher } from '#features/catalogue';
import { useMetadata } from '#features/metadata';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { listedItemOf } from '../data/calendar/listed_item.ts';
import {
  applyPlaylistAvailability,
  type CalendarAgendaItem,
  calendarAgendaItemFrom,
  playlistAddedDate,
} from '../data/calendar_agenda_item.ts';

/** The calendar's films, episodes and appearances, checked against the active playlist. */
export function useAgendaTitles(now: number) {
  const events = useNotifier(useAgenda().calendar, (calendar) => calendar.events);
  const { artworkUrls } = useMetadata();
  const matcher = useCatalogueMatcher();
  return useMemo(() => {
    const items = events.flatMap((event) => calendarAgendaItemFrom(event, artworkUrls) ?? []);
    return applyPlaylistAvailability(items, (item) => findInPlaylist(matcher, item), now);
  }, [events, artworkUrls, matcher, matcher.titleKeyRevision, now]);
}

function findInPlaylist(matcher: CatalogueMatcher, { kind, title, tmdbId, date }: CalendarAgendaItem) {
  if (kind !== 'movie') return entryOf(matcher.find({ kind: 'series', title, tmdbId })) && { addedAt: null };
  const film = entryOf(matcher.find({ kind, title, tmdbId, year: new Date(date).getFullYear() }));
  return film && { addedAt: playlistAddedDate(film.addedAt) };
}

/** Returns a function that opens the star's page or the title's. An item that names neither opens nothing. */
export function useOpenAgendaTitle() {
  const { titleLinks, playlists } = useAgenda();
  return ({ kind, titleKind, actorTmdbId, tmdbId, title, ...item }: CalendarAgendaItem) => {
    if (kind === 'star' && actorTmdbId !== null)
      void titleLinks.open('person', { tmdbId: actorTmdbId, name: item.starNames[0] ?? title });
    else if (tmdbId !== null)
      void titleLinks.open('title', {
        kind: titleKind,
        tmdbId,
        item: listedItemOf(item, playlists),
        title,
        posterUrl: item.posterUrl,
      });
  };
}
