/*
 * Matches the calendar's reminder events against the catalogue of the active playlist and reports
 * those it finds to the calendar service. Nothing happens until the watch is started. From then on
 * a change in the calendar, the films, the series or the matcher schedules a check, and the check
 * hands each find to the reporting step. The set of reported ids links the two, since it keeps
 * later checks from sending the same event again.
 */
import { yearOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { type CatalogueMatcher, type FilmStore, type SeriesStore, titlesOf } from '#features/catalogue';
import type { CalendarEvent } from './calendar_event.ts';
import type { CalendarService } from './calendar_service.ts';
import type { CalendarStore } from './calendar_store.ts';

export interface FoundReminderOptions {
  calendar: CalendarStore;
  service: Pick<CalendarService, 'reportFoundReminder'>;
  films: FilmStore;
  series: SeriesStore;
  matcher: CatalogueMatcher;
  activePlaylist: () => { readonly id: string; readonly name: string } | null | undefined;
}

/** Tells the backend, once, when a title with a reminder turns up in the active playlist. */
export class FoundReminderChecker {
  /** Events that have been reported or are being reported. */
  readonly #reportedIds = new Set<string>();
  #unsubscribe: (() => void)[] = [];
  #isCheckPending = false;

  constructor(private readonly options: FoundReminderOptions) {}

  startCatalogueWatch() {
    // Dropping earlier subscriptions first makes a second start harmless: each source still holds
    // one listener.
    this.stopCatalogueWatch();
    const { calendar, films, series, matcher } = this.options;
    this.#unsubscribe = [calendar, films, series, matcher].map((source) =>
      source.subscribe(this.#scheduleCheck),
    );
    this.#scheduleCheck();
  }

  stopCatalogueWatch() {
    for (const unsubscribe of this.#unsubscribe) unsubscribe();
    this.#unsubscribe = [];
  }

  dispose() {
    this.stopCatalogueWatch();
  }

  /**
   * An arrow function keeps `this` when the sources call it. Several notifications before the
   * microtask runs lead to one check.
   */
  readonly #scheduleCheck = () => {
    if (this.#isCheckPending) return;
    this.#isCheckPending = true;
    queueMicrotask(() => {
      this.#isCheckPending = false;
      // The watch may have stopped after this microtask was queued. An empty list of subscriptions
      // tells that.
      if (this.#unsubscribe.length > 0) this.#checkFoundReminders();
    });
  };

  #checkFoundReminders() {
    const { calendar, activePlaylist } = this.options;
    const playlist = activePlaylist();
    if (!playlist) return;
    for (const event of calendar.events) {
      const streamId = this.#reportedIds.has(event.id) ? null : this.#findInPlaylist(event, playlist.id);
      if (streamId) void this.#report(event.id, streamId, playlist.name);
    }
  }

  #findInPlaylist({ metadata, hasNotified, tmdbId, eventType, title }: CalendarEvent, playlistId: string) {
    if (metadata.source !== 'reminder' || hasNotified || tmdbId === null) return null;
    const { matcher } = this.options;
    const kind = eventType === 'seriesEpisode' ? 'series' : 'movie';
    const catalogue = titlesOf(this.options, kind);
    // A stream id from another playlist's catalogue would be reported under the wrong playlist
    // name, so the ids must agree.
    if (!catalogue.isLoaded || catalogue.activePlaylistId !== playlistId) return null;
    const year = yearOf(metadata.originalReleaseDate);
    const found = matcher.find({ kind, title, tmdbId, year });
    // The matcher notifies this checker if that helps.
    if (found.status !== 'listed') return void matcher.learnNamesLater(kind, tmdbId);
    // Without a year, an equal title could be a remake or a namesake.
    return found.method === 'tmdb' || year !== null ? String(found.entry.id) : null;
  }

  async #report(eventId: string, streamId: string, playlistName: string) {
    // Added before the request is awaited, so a check that runs meanwhile skips this event.
    this.#reportedIds.add(eventId);
    try {
      await this.options.service.reportFoundReminder(eventId, streamId, playlistName);
    } catch (error) {
      ignoreExpectedFailure(error);
      // Frees the event for the next check. No retry is scheduled here.
      this.#reportedIds.delete(eventId);
    }
  }
}
