import type { CalendarAgendaItem } from '../data/calendar_agenda_item.ts';
import type { MatchedEntry } from '../data/channels/where_to_watch.ts';
import type { AgendaEntry, FollowEntity, FollowSuggestion } from '../data/records.ts';

/** What every layout of the agenda shows. */
export interface AgendaContent {
  /**
   * "loading" and "failed" only while there is nothing to show, "empty" only once everything has been loaded.
   */
  readonly status: 'loading' | 'failed' | 'empty' | 'ready';
  /** With the playlist's channels matched. */
  readonly entries: readonly MatchedEntry[];
  readonly titles: readonly CalendarAgendaItem[];
  readonly suggestions: readonly CalendarAgendaItem[];
  readonly follows: readonly FollowEntity[];
  readonly now: number;
}

/** What the viewer can do in it. Those that may change the agenda load it again. */
export interface AgendaActions {
  reload(): Promise<unknown>;
  openFollowPicker(): void;
  /** Not offered on a television. */
  readonly openFavouriteSeries: (() => void) | undefined;
  openFollowSettings(follow: FollowEntity): void;
  followPicks(picks: readonly FollowSuggestion[]): Promise<void>;
  openCalendarAgendaItem(item: CalendarAgendaItem): void;
  onAgendaEntryTap(entry: MatchedEntry): void;
  /** Opens the alerts of the follow behind an entry, if there is one. */
  openFollowAlerts(entry: AgendaEntry): void;
}

export interface AgendaLayoutProps {
  content: AgendaContent;
  actions: AgendaActions;
}
