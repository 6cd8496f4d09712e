export type AgendaVodKind = 'episode' | 'movie' | 'star';

/** A film, an episode or a star's appearance on the agenda. */
export interface CalendarAgendaItem {
  readonly id: string;
  readonly kind: AgendaVodKind;
  /** For an episode, the name of its series. */
  readonly title: string;
  readonly season: number | null;
  readonly episode: number | null;
  readonly date: number;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  /** The playlist holds the title. */
  readonly available: boolean;
  readonly streamId: string | null;
  readonly tmdbId: number | null;
  readonly recommendation: boolean;
  readonly reminder: boolean;
  readonly reminderPending: boolean;
  readonly starName: string | null;
  readonly actorTmdbId: number | null;
  /** It entered the playlist within the last seven days. */
  readonly isNew: boolean;
  readonly description: string | null;
}
