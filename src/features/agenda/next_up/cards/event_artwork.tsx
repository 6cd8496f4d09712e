import { hasPicture, type TitleLook } from '#core/titles.ts';
import { useMetadata } from '#features/metadata';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import type { CalendarEvent, EventType } from '../../data/calendar/calendar_event.ts';
import styles from './event_artwork.module.css';

export const EVENT_ACCENT_COLOURS: Record<EventType, string> = {
  match: '#00d9ff',
  movieRelease: '#b4aeff',
  seriesEpisode: '#7de8ff',
  starAppearance: '#ffd700',
  custom: '#7b73ff',
};

/** Returns a function that tells the look of an event's title. */
export function useEventLook() {
  const { artworkUrls } = useMetadata();
  return ({ title, metadata: { posterUrl, posterPath, backdropPath } }: CalendarEvent): TitleLook => ({
    name: title,
    posterUrl: artworkUrls.tmdb(posterUrl?.startsWith('http') ? posterUrl : posterPath, 'w300'),
    backdropUrl: artworkUrls.tmdb(backdropPath, 'w780'),
  });
}

/** The slowly zooming picture behind a featured event, or a tint of `--event-accent` without one. */
export function FeaturedBackdrop({ event }: { event: CalendarEvent }) {
  const look = useEventLook()(event);
  return (
    <div className={styles.backdrop}>
      {hasPicture(look) && <TitlePicture title={look} frame="ground" style={{ background: 'none' }} />}
    </div>
  );
}
