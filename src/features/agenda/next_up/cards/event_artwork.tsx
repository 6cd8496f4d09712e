import { type ArtworkUrls, useMetadata } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import type { CalendarEvent, EventType } from '../../data/calendar/calendar_event.ts';
import styles from './event_artwork.module.css';

export const EVENT_ACCENT_COLOURS: Record<EventType, string> = {
  match: '#00d9ff',
  movieRelease: '#b4aeff',
  seriesEpisode: '#7de8ff',
  starAppearance: '#ffd700',
  custom: '#7b73ff',
};

export const eventPosterUrl = ({ metadata: { posterUrl, posterPath } }: CalendarEvent, urls: ArtworkUrls) =>
  urls.tmdb(posterUrl?.startsWith('http') ? posterUrl : posterPath, 'w300');

/** The slowly zooming picture behind a featured event, or a tint of `--event-accent` without one. */
export const FeaturedBackdrop = ({ event }: { event: CalendarEvent }) => (
  <div className={styles.backdrop}>
    <NetworkImage
      address={useMetadata().artworkUrls.tmdb(event.metadata.backdropPath, 'w1280')}
      alignment="50% 35%"
    />
  </div>
);
