import { ChangeNotifier } from '#core/change_notifier.ts';
import { HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { Resource } from '#core/resource.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey, ttlFor } from '#core/storage/cache_type.ts';
import { userScopedKey } from '#core/storage/user_scoped_key.ts';
import type { Preferences } from '#platform/platform.ts';
import type { CalendarEvent } from './calendar_event.ts';
import {
  type CalendarService,
  type ReminderKey,
  type ReminderTitle,
  reminderKeyOf,
} from './calendar_service.ts';
import { DEVICE_ZONE } from './calendar_zone.ts';
import { isEventMatched, isFinished, isRunning } from './event_state.ts';
import { type CachedCalendarData, type CalendarViewer, storedCalendar } from './stored_calendar.ts';

/** The days that a playlist's provider usually needs to list a film, by its kind of release. */
export interface ReleaseDelays {
  readonly cinema: number | null;
  readonly streaming: number | null;
}

export interface CalendarStoreOptions {
  service: CalendarService;
  cache: Pick<CacheManager, 'readCachedWithAge' | 'setCached' | 'deleteCachedByPrefix'>;
  preferences: Preferences;
  viewer: () => CalendarViewer | null;
  activePlaylistId: () => string | null;
  /** Returns null when the delays cannot be measured. */
  releaseDelaysOf: (playlistId: string) => Promise<ReleaseDelays | null>;
}

const isWaitingForDelay = (event: CalendarEvent) =>
  event.eventType === 'movieRelease' && event.metadata.delaySource === null && !isEventMatched(event);

const NO_EVENTS: readonly CalendarEvent[] = [];
const IMMINENT_MS = 2 * HOUR_MS;
const POLL_RUNNING_MS = MINUTE_MS;
const POLL_IMMINENT_MS = 15 * MINUTE_MS;
const STALE_MS = 6 * MINUTE_MS;

/** The calendar of the active profile, with its reminders and the polling of live scores. */
export class CalendarStore extends ChangeNotifier {
  readonly #calendar: Resource<CachedCalendarData, CalendarViewer>;
  /** Aborted by a reset, so that nothing started before it has an effect afterwards. */
  #lifetime = new AbortController();
  #runningSyncs = 0;
  #isRefreshingScores = false;
  #lastSyncAt: number | null = null;
  #delays: ReleaseDelays | null = null;
  #chosenReminders: ReadonlyMap<string, boolean> = new Map();
  #withDelays = new WeakMap<readonly CalendarEvent[], readonly CalendarEvent[]>();
  #poll: ReturnType<typeof setTimeout> | undefined;
  #liveScreens = 0;

  constructor(private readonly options: CalendarStoreOptions) {
    super();
    this.#calendar = new Resource({
      scope: options.viewer,
      fetch: (_, signal) => this.#fetch(signal),
      maxAgeMs: ttlFor('calendar'),
      stored: storedCalendar(options.cache),
    });
    this.#calendar.subscribe(() => this.notifyListeners());
  }

  /** In the backend's order, finished matches included. */
  get events() {
    return this.#applyReleaseDelays(this.#calendar.value?.events);
  }
  get todayEvents() {
    return this.#applyReleaseDelays(this.#calendar.value?.todayEvents);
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
  get isLivePolling() {
    return this.#poll !== undefined;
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

  /** Also waits for a load that is running. */
  async refreshIfStale() {
    const isStale = Date.now() - (this.lastUpdatedAt ?? 0) >= STALE_MS;
    await this.loadCalendarEvents({ force: isStale && !this.isLoading });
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
    const changed = await this.options.service
      .updateEventNotifyBefore(eventId, minutes)
      .catch(ignoreExpectedFailure);
    if (!changed || signal.aborted) return false;
    this.#calendar.update((data) => ({
      ...data,
      events: data.events.map((event) => (event.id === eventId ? changed : event)),
    }));
    return true;
  }

  /**
   * The reminders that the viewer has set or cleared since the start, by `reminderKeyOf`. They win over the events,
   * where a title can also be listed for another reason than its reminder.
   */
  get chosenReminders() {
    return this.#chosenReminders;
  }

  /**
   * Returns whether the reminder is now set. The calendar is loaded again afterwards. Like the next two methods, it
   * rejects with a `Failure`.
   */
  async setReminder(title: ReminderTitle) {
    const { signal } = this.#lifetime;
    const isOn = await this.options.service.postReminder(title);
    if (!signal.aborted) this.#keepReminder(title, isOn);
    void this.#calendar.refresh();
    return isOn;
  }

  async clearReminder(title: ReminderKey) {
    const { signal } = this.#lifetime;
    await this.options.service.deleteReminder(title);
    if (!signal.aborted) this.#keepReminder(title, false);
    void this.#calendar.refresh();
  }

  async fetchReminderStatusOf(title: ReminderKey) {
    const key = reminderKeyOf(title);
    const chosen = this.#chosenReminders.get(key);
    const isOn = await this.options.service.fetchReminderStatus(title);
    // Another device may have changed it since. What the viewer has chosen during the request is newer.
    if (chosen !== undefined && chosen === this.#chosenReminders.get(key)) this.#keepReminder(title, isOn);
    return isOn;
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

  /** Called by a screen that shows scores. Polling ends when the last of them calls the returned function. */
  holdLivePolling() {
    this.#liveScreens++;
    return () => {
      if (--this.#liveScreens === 0) this.#cancelCalendarPolling();
    };
  }

  /** Polls while a match is running or about to start. Polling stops by itself afterwards. */
  ensureLivePolling() {
    const delayMs = this.#pollDelayMs();
    if (this.isLivePolling || delayMs === null || this.isDisposed) return;
    const poll = setTimeout(async () => {
      await this.loadCalendarEvents({ force: true });
      if (this.#poll !== poll) return;
      this.#poll = undefined;
      this.ensureLivePolling();
    }, delayMs);
    this.#poll = poll;
  }

  /** For a sign-out, another profile and another playlist. */
  async reset() {
    this.#lifetime.abort();
    this.#lifetime = new AbortController();
    this.#cancelCalendarPolling();
    this.#runningSyncs = 0;
    this.#isRefreshingScores = false;
    this.#lastSyncAt = null;
    this.#setDelays(null);
    this.#chosenReminders = new Map();
    this.#calendar.reset();
    this.notifyListeners();
    await this.#purgeCalendarCache();
  }

  override dispose() {
    this.#lifetime.abort();
    this.#cancelCalendarPolling();
    this.#calendar.dispose();
    super.dispose();
  }

  async #fetch(signal: AbortSignal): Promise<CachedCalendarData> {
    const { service } = this.options;
    const [{ events, zone }, todayEvents] = await Promise.all([
      service.fetchCalendar(signal),
      service.fetchTodayEvents(signal).catch(ignoreExpectedFailure),
    ]);
    return {
      events,
      todayEvents: todayEvents ?? this.#calendar.value?.todayEvents ?? NO_EVENTS,
      zone: zone ?? this.zone,
      savedAt: Date.now(),
    };
  }

  /** Sends a request that may change every event, then loads them again. Returns whether the request succeeded. */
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

  /** Lets the backend look for new scores. It answers only the first request that finds one, so that loads the events. */
  async #refreshScores() {
    const { signal } = this.#lifetime;
    if (this.#isRefreshingScores) return;
    this.#isRefreshingScores = true;
    const updated = await this.options.service.refreshLiveMatches(signal).catch(ignoreExpectedFailure);
    if (signal.aborted) return;
    this.#isRefreshingScores = false;
    if (updated) await this.#calendar.refresh();
  }

  #pollDelayMs() {
    const now = Date.now();
    if (this.events.some((event) => isRunning(event, now))) return POLL_RUNNING_MS;
    const kickoffs = this.events
      .filter((event) => event.eventType === 'match' && !isFinished(event, now))
      .map(({ eventDate }) => eventDate - now);
    const nextMs = Math.min(...kickoffs);
    return nextMs < IMMINENT_MS ? Math.max(POLL_RUNNING_MS, Math.min(POLL_IMMINENT_MS, nextMs)) : null;
  }

  #cancelCalendarPolling() {
    clearTimeout(this.#poll);
    this.#poll = undefined;
  }

  #keepReminder(title: ReminderKey, isOn: boolean) {
    this.#chosenReminders = new Map(this.#chosenReminders).set(reminderKeyOf(title), isOn);
    this.notifyListeners();
  }

  #setDelays(delays: ReleaseDelays | null) {
    this.#delays = delays;
    this.#withDelays = new WeakMap();
  }

  #applyReleaseDelays(events = NO_EVENTS) {
    const delays = this.#delays;
    if (!delays) return events;
    const withDelay = (event: CalendarEvent) => {
      const { delaySource } = event.metadata;
      const delayDays = delaySource === 'cinema' || delaySource === 'streaming' ? delays[delaySource] : null;
      return delayDays === null ? event : { ...event, metadata: { ...event.metadata, delayDays } };
    };
    if (!this.#withDelays.has(events)) this.#withDelays.set(events, events.map(withDelay));
    return this.#withDelays.get(events)!;
  }

  #purgeCalendarCache() {
    return this.options.cache.deleteCachedByPrefix(cacheKey('calendar'));
  }

  #syncFlagKey() {
    return userScopedKey('needs_calendar_sync', this.options.viewer()?.userId ?? null);
  }
}
