import { positiveIntOf } from '#core/read_values.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useAgenda } from '../agenda_services.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { titleKindOfEvent } from '../data/calendar/event_state.ts';
import { listedItemOf } from '../data/calendar/listed_item.ts';
import { openCalendarMatchPage } from '../match/match_detail_page.tsx';
import { useEventLook } from './cards/event_artwork.tsx';
import { PlainEventPage } from './plain_event_page.tsx';

/** Returns a function that opens an event's title, its actor, its match, or else a plain page. */
export function useOpenEvent() {
  const { titleLinks, playlists } = useAgenda();
  const lookOf = useEventLook();
  const screen = useScreen();
  return (event: CalendarEvent) => {
    const { eventType, tmdbId, title, metadata } = event;
    const actorId = eventType === 'starAppearance' ? positiveIntOf(metadata.actorTmdbId) : null;
    if (actorId) void titleLinks.open('person', { tmdbId: actorId, name: metadata.actorName ?? title });
    else if (eventType !== 'match' && eventType !== 'custom' && tmdbId !== null) {
      void titleLinks.open('title', {
        kind: titleKindOfEvent(event),
        tmdbId,
        title,
        item: listedItemOf(event, playlists),
        posterUrl: lookOf(event).posterUrl,
      });
    } else if (eventType === 'match') void openCalendarMatchPage(screen, event);
    else void screen.navigator.push(<PlainEventPage event={event} />, fadeInRoute);
  };
}
