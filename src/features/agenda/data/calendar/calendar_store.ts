import { rememberViewer, type Viewer } from '#core/auth/viewer.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey, ttlFor } from '#core/storage/cache_type.ts';
import { userScopedKey } from '#core/storage/user_scoped_key.ts';
import type { Preferences } from '#platform/platform.ts';
import type { CalendarEvent } from './calendar_event.ts';
import type { CalendarService } from './calendar_service.ts';
import { DEVICE_ZONE } from './calendar_zone.ts';
import { withKnownTitles } from './missing_titles.ts';
import { isWaitingForDelay, type ReleaseDelays, withReleaseDelays } from './release_delays.ts';
import { Reminders } from './reminders.ts';
import { joinAppearances } from './star_appearances.ts';
import { type CachedCalendarData, storedCalendar } from './stored_calendar.ts';

export interface CalendarStoreOptions {
  service: CalendarService;
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached' | 'deleteCachedByPrefix'>;
  preferences: Preferences;
  viewer: () => Viewer | null;
  activePlaylistId: () => string | null;
  /** Returns null when the delays cannot be measured. */
  releaseDelaysOf: (playlistId: string) => Promise<ReleaseDelays | null>;
  /** Tells the viewer that a reminder could not be changed. */
  onReminderRefused: () => void;
}

const NO_EVENTS: readonly CalendarEvent[] = [];
const STALE_MS = 6 * MINUTE_MS;

/** The calendar of the active profile. */
export class CalendarStore extends ChangeNotifier {
  readonly reminders: Reminders;
  readonly #calendar: Resource<CachedCalendarData, Viewer>;
  /** Aborted by a reset, so that nothing started before it has an effect afterwards. */
  #lifetime = new AbortController();
  #runningSyncs = 0;
  #isRefreshingScores = false;
  #lastSyncAt: number | null = null;
  #delays: ReleaseDelays | null = null;
  #preparedEvents = new WeakMap<readonly CalendarEvent[], readonly CalendarEvent[]>();

  constructor(private readonly options: CalendarStoreOptions) {
    super();
    this.#calendar = new Resource({
      scope: options.viewer,
      fetch: (_, signal) => this.#fetch(signal),
      maxAgeMs: ttlFor('calendar'),
      askAgain: {},
      stored: storedCalendar(options.cache),
      isWhole: ({ areTitlesMissing }) => !areTitlesMissing,
    });
    this.#calendar.subscribe(() => this.notifyListeners());
    this.reminders = new Reminders(options.service, options.viewer, options.onReminderRefused);
  }

  /** In the backend's order, finished matches included. */
  get events() {
    return this.#prepared(this.#calendar.value?.events);
  }
  get todayEvents() {
    return this.#prepared(this.#calendar.value?.todayEvents);
  }
  get zone() {
    return this.#calendar.value?.zone ?? DEVICE_ZONE;
  }
  get isLoaded() {
    return this.#calendar.value !== undefined;
  }
  get isLoading() {
    return this.#calendar.isLoading;
  }
  get isSyncing() {
    return this.#runningSyncs > 0;
  }
  get lastUpdatedAt() {
    return this.#calendar.value?.savedAt ?? null;
  }
  get lastSyncAt() {
    return this.#lastSyncAt;
  }

  /** Why the last load failed. The events of an earlier one are still there. */
  get error() {
    const { state } = this.#calendar;
    return 'failure' in state && !this.isLoading ? state.failure : null;
  }

  /** Uses the cached calendar unless forced. Never rejects: a failure ends up in `error`. */
  async loadCalendarEvents({ force = false } = {}) {
    const { lastUpdatedAt } = this;
    await (force ? this.#calendar.refresh() : this.#calendar.load());
    // The events are shown without waiting for the scores, whose service can be slow or silent.
    if (this.lastUpdatedAt !== lastUpdatedAt) void this.#refreshScores();
  }

  /** Also waits for a load that is running. One that has failed repeats itself. */
  async refreshIfStale() {
    if (isYoungerThan(STALE_MS, this.lastUpdatedAt ?? 0)) await this.loadCalendarEvents();
    else await this.loadScores();
  }

  /** Fetches a calendar that is there anew, unless that has failed a moment ago. */
  loadScores() {
    this.#calendar.invalidate();
    // The pause before missing titles are asked for again would hold up the scores.
    const isPartial = this.error === null && this.#calendar.value?.areTitlesMissing === true;
    return this.loadCalendarEvents({ force: isPartial });
  }

  /** For `useAskAgain`. */
  watch() {
    return this.#calendar.watch();
  }

  /** Asks the backend to rebuild the calendar from the favourites, and loads it. */
  syncCalendar() {
    return this.#changeOnBackend(async (signal) => {
      await this.options.service.requestCalendarSync(signal);
      if (!signal.aborted) this.#lastSyncAt = Date.now();
    });
  }

  /** Asks the backend to name the broadcasters again, after the viewer's country has changed. */
  refreshCalendarChannels() {
    return this.#changeOnBackend((signal) => this.options.service.refreshEventChannels(signal));
  }

  async changeNotifyBefore(eventId: string, minutes: number) {
    const { signal } = this.#lifetime;
    const isSameViewer = rememberViewer(this.options.viewer);
    const changed = await this.options.service
      .updateEventNotifyBefore(eventId, minutes)
      .catch(ignoreExpectedFailure);
    if (signal.aborted || !isSameViewer()) return;
    if (!changed) return this.options.onReminderRefused();
    this.#calendar.update((data) => ({
      ...data,
      events: data.events.map((event) => (event.id === eventId ? changed : event)),
    }));
  }

  /** Set when favourites were chosen in bulk, so that Next Up syncs when it opens. */
  async setNeedsCalendarSync(isNeeded: boolean) {
    const { preferences } = this.options;
    const key = this.#syncFlagKey();
    await (isNeeded ? preferences.set(key, true) : preferences.remove(key)).catch(ignoreExpectedFailure);
  }

  readNeedsCalendarSync() {
    return this.options.preferences.getFlag(this.#syncFlagKey()) ?? false;
  }

  /** Those of the active playlist. */
  async loadReleaseDelays() {
    const { activePlaylistId, releaseDelaysOf } = this.options;
    const playlistId = activePlaylistId();
    const delays = playlistId && (await releaseDelaysOf(playlistId));
    if (!delays || this.isDisposed || playlistId !== activePlaylistId()) return;
    const areNew = this.#delays === null;
    this.#setDelays(delays);
    this.notifyListeners();
    // The backend counts with these delays, too, and may have had none until now.
    if (areNew && this.events.some(isWaitingForDelay)) await this.#calendar.refresh();
  }

  /** For a sign-out, another profile and another playlist. */
  async reset() {
    this.#lifetime.abort();
    this.#lifetime = new AbortController();
    this.#runningSyncs = 0;
    this.#isRefreshingScores = false;
    this.#lastSyncAt = null;
    this.#setDelays(null);
    this.reminders.reset();
    this.#calendar.reset();
    this.notifyListeners();
    await this.#purgeCalendarCache();
  }

  override dispose() {
    this.#lifetime.abort();
    this.reminders.dispose();
    this.#calendar.dispose();
    super.dispose();
  }

  async #fetch(signal: AbortSignal): Promise<CachedCalendarData> {
    const { service } = this.options;
    const today = service.fetchTodayEvents(signal).catch(ignoreExpectedFailure);
    const { events, zone, followed } = await service.fetchCalendar(signal);
    // Only a badge and the search need these, so the calendar does not wait for them.
    void today.then((todayEvents) => {
      if (todayEvents && !signal.aborted) this.#calendar.update((data) => ({ ...data, todayEvents }));
    });
    const known = this.#calendar.value?.events ?? NO_EVENTS;
    return {
      events: followed ? withKnownTitles(events, known, followed, this.zone) : events,
      areTitlesMissing: followed !== null,
      todayEvents: this.#calendar.value?.todayEvents ?? NO_EVENTS,
      zone: zone ?? this.zone,
      savedAt: Date.now(),
    };
  }

  /**
   * Sends a request that may change every event, then loads them again. Returns
   * whether the request succeeded.
   */
  async #changeOnBackend(request: (signal: AbortSignal) => Promise<void>) {
    const { signal } = this.#lifetime;
    this.#runningSyncs++;
    this.notifyListeners();
    try {
      await request(signal);
      if (!signal.aborted) await this.#purgeCalendarCache();
      if (!signal.aborted) await this.loadCalendarEvents({ force: true });
      return !signal.aborted;
    } catch (error) {
      ignoreExpectedFailure(error);
      return false;
    } finally {
      if (!signal.aborted) this.#runningSyncs--;
      this.notifyListeners();
    }
  }

  /**
   * Lets the backend look for new scores. It answers only the first request that finds
   * one, so that loads the events.
   */
  async #refreshScores() {
    const { signal } = this.#lifetime;
    if (this.#isRefreshingScores) return;
    this.#isRefreshingScores = true;
    const updated = await this.options.service.refreshLiveMatches(signal).catch(ignoreExpectedFailure);
    if (signal.aborted) return;
    this.#isRefreshingScores = false;
    if (updated) await this.#calendar.refresh();
  }

  #setDelays(delays: ReleaseDelays | null) {
    this.#delays = delays;
    this.#preparedEvents = new WeakMap();
  }

  /** As the screens show them. The same events give the same array. */
  #prepared(events = NO_EVENTS) {
    const known = this.#preparedEvents.get(events);
    if (known) return known;
    const joined = joinAppearances(events);
    const prepared = this.#delays ? withReleaseDelays(joined, this.#delays) : joined;
    this.#preparedEvents.set(events, prepared);
    return prepared;
  }

  #purgeCalendarCache() {
    return this.options.cache.deleteCachedByPrefix(cacheKey('calendar'));
  }

  #syncFlagKey() {
    return userScopedKey('needs_calendar_sync', this.options.viewer()?.userId ?? null);
  }
}
