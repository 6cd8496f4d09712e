import { ChangeNotifier } from '#core/change_notifier.ts';
import { isYoungerThan } from '#core/days.ts';
import type { AgendaScope } from '../data/agenda_store.ts';
import type { DiscoveryClient } from '../data/discovery_client.ts';
import type { Broadcast, MatchDetail } from '../data/records.ts';

export interface LoadedMatch {
  /** When the backend was last asked. Many matches have no details. */
  readonly fetchedAt: number;
  readonly detail: MatchDetail | null;
  readonly broadcast: Broadcast | null;
}

const FRESH_MS = 300_000;
const MOST_MATCHES = 60;

/**
 * The details and broadcasts of the matches that were opened lately, for the present profile and playlist.
 */
export class MatchDetailCache extends ChangeNotifier {
  readonly #matches = new Map<string, LoadedMatch>();

  constructor(
    private readonly discovery: Pick<DiscoveryClient, 'fetchLiveMatch' | 'fetchBroadcast'>,
    private readonly scope: () => AgendaScope | null,
  ) {
    super();
  }

  /** Null until a load has finished, successfully or not. */
  get(eventId: string) {
    return this.#matches.get(this.#keyOf(eventId)) ?? null;
  }

  isFresh(eventId: string) {
    const held = this.get(eventId);
    return held !== null && isYoungerThan(FRESH_MS, held.fetchedAt);
  }

  /** Fetches whatever the age. A part that gets no answer keeps its earlier value. */
  async loadMatchDetail(eventId: string, signal: AbortSignal) {
    const key = this.#keyOf(eventId);
    const playlistId = this.scope()?.playlistId ?? null;
    const [detail, broadcast] = await Promise.all([
      this.discovery.fetchLiveMatch(eventId, playlistId, signal),
      playlistId ? this.discovery.fetchBroadcast(eventId, playlistId, signal) : null,
    ]);
    if (signal.aborted || key !== this.#keyOf(eventId)) return;
    const held = this.#matches.get(key);
    if (this.#matches.size > MOST_MATCHES) this.#matches.clear();
    this.#matches.set(key, {
      fetchedAt: Date.now(),
      detail: detail ?? held?.detail ?? null,
      broadcast: broadcast ?? held?.broadcast ?? null,
    });
    this.notifyListeners();
  }

  clear() {
    this.#matches.clear();
    this.notifyListeners();
  }

  #keyOf(eventId: string) {
    return JSON.stringify([this.scope(), eventId]);
  }
}
