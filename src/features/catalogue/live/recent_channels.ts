import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { toFailure } from '#core/services/failure.ts';
import type { PreferencesStore } from '#platform/platform.ts';
import type { LiveTvService } from './live_tv_service.ts';

const PREFIX = 'live_recents_';
const MOST = 12;

export interface RecentChannelsParts {
  service: Pick<LiveTvService, 'fetchRecentChannels'>;
  preferences: PreferencesStore;
  /** Names viewer and playlist: stream ids mean something else in another one. */
  scope: () => string | null;
  /** Whether the playlist in use has this channel. */
  isKnown: (streamId: number) => boolean;
}

/** Streams of the channels that were watched last, the last one first. */
export class RecentChannels extends ChangeNotifier {
  readonly #parts: RecentChannelsParts;
  #ids: readonly number[] = [];
  /** Since the application started: the backend may not have heard of them yet. */
  #justWatched: readonly number[] = [];
  #loadedScope: string | null = null;
  readonly #loads = new Latest();

  constructor(parts: RecentChannelsParts) {
    super();
    this.#parts = parts;
  }

  get ids() {
    return this.#ids;
  }

  /** Once for each viewer and playlist: those of this device, then also those of his others. */
  async load() {
    const scope = this.#parts.scope();
    if (scope === this.#loadedScope) return;
    this.reset();
    if (scope === null) return;
    this.#readStored(scope);
    const load = this.#loads.next();
    const others = await this.#parts.service.fetchRecentChannels(MOST).catch((error): number[] => {
      toFailure(error);
      return [];
    });
    if (!load.isCurrent) return;
    // Another device may have switched to another playlist, for which the backend answers by now.
    const known = others.filter((id) => this.#parts.isKnown(id));
    if (known.length > 0) this.#keep(scope, [...this.#justWatched, ...known, ...this.#ids]);
  }

  record(streamId: number) {
    const scope = this.#parts.scope();
    if (scope === null) return;
    if (scope !== this.#loadedScope) void this.load();
    this.#justWatched = [streamId, ...this.#justWatched];
    this.#keep(scope, [streamId, ...this.#ids]);
  }

  /** For all viewers of this device. */
  async clear() {
    const { preferences } = this.#parts;
    this.#forget();
    const keys = preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all(keys.map((key) => preferences.remove(key).catch(toFailure)));
  }

  /** Nothing of another viewer or playlist stays. */
  followScope() {
    if (this.#loadedScope !== this.#parts.scope()) this.reset();
  }

  reset() {
    this.#loadedScope = null;
    this.#forget();
  }

  #forget() {
    this.#loads.cancel();
    this.#justWatched = [];
    this.#ids = [];
    this.notifyListeners();
  }

  #readStored(scope: string) {
    this.#loadedScope = scope;
    const stored = this.#parts.preferences.getTexts(PREFIX + scope) ?? [];
    this.#ids = stored.filter((id) => /^\d+$/.test(id)).map(Number);
    this.notifyListeners();
  }

  #keep(scope: string, ids: readonly number[]) {
    this.#ids = [...new Set(ids)].slice(0, MOST);
    this.notifyListeners();
    void this.#parts.preferences.set(PREFIX + scope, this.#ids.map(String)).catch(toFailure);
  }
}
