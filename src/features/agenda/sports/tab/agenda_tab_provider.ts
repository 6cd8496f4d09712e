import { ChangeNotifier } from '#core/change_notifier.ts';
import { startOfDay } from '#core/days.ts';
import { Resource } from '#core/resource.ts';
import type { CalendarProvider } from '../../calendar/data/calendar_provider.ts';
import { AGENDA_FRESH_MS, type AgendaScope, type AgendaStore, valueOrThrow } from '../data/agenda_store.ts';
import { type BuiltInPick, suggestionOfPick } from '../data/built_in_picks.ts';
import type { DiscoveryClient } from '../data/discovery_client.ts';
import { type Agenda, agendaEntries } from '../data/records.ts';
import type { TeamCrestCache } from '../data/team_crest_cache.ts';

interface AgendaTabOptions {
  discovery: DiscoveryClient;
  store: AgendaStore;
  crests: TeamCrestCache;
  calendar: Pick<CalendarProvider, 'lastSyncAt' | 'loadCalendarEvents'>;
  /** Notifies after the device has uploaded its guide, from which the backend may learn more channels. */
  deviceEpg: Pick<ChangeNotifier, 'subscribe'>;
  scope: () => AgendaScope | null;
  /** The wide layout shows a month, the others a week. */
  isWide: () => boolean;
}

/** From this window width on, the agenda is a calendar in three panes. */
export const WIDE_AGENDA_WIDTH = 1100;
const WIDE_AGENDA_DAYS = 31;
const CALENDAR_SYNC_MS = 6 * 60_000;

/** The agenda of the touch layouts' tab. Its follows are the store's. No operation rejects. */
export class AgendaTabProvider extends ChangeNotifier {
  readonly #agenda: Resource<Agenda, AgendaScope>;
  #availability: 'unknown' | 'available' | 'unavailable' = 'unknown';
  #holdsMonth = false;
  #runningLoads = 0;
  readonly #subscriptions: (() => void)[];

  constructor(private readonly options: AgendaTabOptions) {
    super();
    const { store, scope, deviceEpg } = options;
    this.#agenda = new Resource({
      scope,
      maxAgeMs: AGENDA_FRESH_MS,
      fetch: (...request) => this.#fetch(...request),
    });
    this.#agenda.subscribe(() => this.notifyListeners());
    // A follow that was added on another screen brings matches that the held agenda lacks.
    let followCount = store.follows.length;
    const followsSubscription = store.subscribe(() => {
      if (store.follows.length !== followCount && this.#runningLoads === 0) this.#agenda.invalidate();
      followCount = store.follows.length;
    });
    const guideSubscription = deviceEpg.subscribe(() => {
      if (this.#agenda.value) void this.loadAgendaScreen();
    });
    this.#subscriptions = [followsSubscription, guideSubscription];
  }

  get state() {
    return this.#agenda.state;
  }

  /** True while the backend offers no agenda, or has never delivered one. Next Up is shown instead. */
  get showsNextUp() {
    return (
      this.#availability === 'unavailable' ||
      (this.#availability === 'unknown' && this.state.kind === 'failed')
    );
  }

  /** Loads agenda, follows and calendar. A running load is replaced, since it may predate a change. */
  async loadAgendaScreen() {
    const { store, calendar } = this.options;
    const force = calendar.lastSyncAt === null || Date.now() - calendar.lastSyncAt >= CALENDAR_SYNC_MS;
    this.#runningLoads++;
    await Promise.all([
      this.#agenda.refresh(),
      store.refreshFollows(),
      calendar.loadCalendarEvents({ force }),
    ]);
    this.#runningLoads--;
  }

  /** Loads unless the agenda is being loaded, is under five minutes old, or is known not to be offered. */
  async loadIfStale() {
    const { discovery, isWide } = this.options;
    if (!discovery.isEndpointAvailable('agenda')) {
      this.#availability = 'unavailable';
      this.notifyListeners();
    } else if ((!this.#agenda.isLoading && !this.#agenda.isFresh) || (isWide() && !this.#holdsMonth)) {
      await this.loadAgendaScreen();
    }
  }

  /** Follows the picks one by one and loads the agenda. Resolves to false when none could be followed. */
  async followPicks(picks: readonly BuiltInPick[]) {
    const { discovery, crests, scope } = this.options;
    const viewer = JSON.stringify(scope());
    let followed = 0;
    for (const pick of picks) {
      if (JSON.stringify(scope()) !== viewer) break;
      if ((await discovery.addFollow(suggestionOfPick(pick, crests.followBadgeUrl(pick)))).value) followed++;
    }
    await this.loadAgendaScreen();
    return followed > 0;
  }

  reset() {
    this.#agenda.reset();
  }

  override dispose() {
    for (const unsubscribe of this.#subscriptions) unsubscribe();
    this.#agenda.dispose();
    super.dispose();
  }

  async #fetch({ playlistId }: AgendaScope, signal: AbortSignal) {
    const { discovery, crests, isWide } = this.options;
    const now = Date.now();
    this.#holdsMonth = isWide();
    const range = this.#holdsMonth
      ? { from: startOfDay(now), to: startOfDay(now, WIDE_AGENDA_DAYS) }
      : undefined;
    const result = await discovery.fetchAgenda(playlistId, range, signal);
    if (result.error === null) this.#availability = result.unavailable ? 'unavailable' : 'available';
    void crests.learnCrestsFromEvents(agendaEntries(result.value).map(({ event }) => event));
    return valueOrThrow(result);
  }
}
