/** An event as clients read it. */
export interface CalendarEvent {
  id: string;
  eventType: 'MATCH' | 'MOVIE_RELEASE' | 'SERIES_EPISODE' | 'STAR_APPEARANCE';
  title: string;
  description?: string | undefined;
  /** A kick-off is an instant. A release is a day, written as its midnight in UTC. */
  eventDate: string;
  tmdbId?: string;
  /** Minutes between the notification and the event. */
  notifyBefore?: number;
  hasNotified?: boolean;
  availability?: { status: 'MATCHED'; source: string | undefined; streamId: string };
  iptvChannels?: string[];
  favoriteTeam?: { teamName: string; sport: string };
  metadata: Record<string, unknown>;
}

/** The day on this machine, `days` after today, as in "2027-03-14". */
export function localDay(days = 0, from = new Date()) {
  return new Date(from.getFullYear(), from.getMonth(), from.getDate() + days).toLocaleDateString('sv');
}

export const midnightOf = (day: string) => `${day}T00:00:00.000Z`;

export const dayOf = ({ eventType, eventDate }: CalendarEvent) =>
  eventType === 'MATCH' ? localDay(0, new Date(eventDate)) : eventDate.slice(0, 10);
