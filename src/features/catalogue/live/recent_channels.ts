import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import type { LiveTvService } from './live_tv_service.ts';

const PREFIX = 'live_recents_';
const MOST = 12;

export interface RecentChannelsParts {
  service: Pick<LiveTvService, 'fetchRecentChannels'>;
  preferences: Preferences;
  /** Identifies the viewer and playlist. Stream ids are only meaningful within one playlist. */
  scope: () => string | null;
  /** Whether the playlist in use has this channel. */
  isKnown: (streamId: number) => boolean;
}

/** The stream ids of recently watched channels, most recent first. */
export class RecentChannels extends ChangeNotifier {
  readonly #parts: RecentChannelsParts;
  #ids: readonly number[] = [];
  /** Channels watched in this run, which the backend may not know about yet. */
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
  /** True when the stored channels of the present viewer and playlist have been read. */
  get isRead() {
    return this.#loadedScope !== null && this.#loadedScope === this.#parts.scope();
  }

  /** Loads once per viewer and playlist: first this device's channels, then those from the viewer's other devices. */
  async load() {
    const scope = this.#parts.scope();
    if (scope === this.#loadedScope) return;
    this.reset();
    if (scope === null) return;
    this.#readStored(scope);
    const load = this.#loads.next();
    const others = await this.#parts.service.fetchRecentChannels(MOST).catch((error): number[] => {
      ignoreExpectedFailure(error);
      return [];
    });
    if (!load.isCurrent) return;
    // Another device may have switched playlists, in which case the backend returns ids of that playlist.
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

  /** Clears them for all viewers of this device. */
  async clear() {
    const { preferences } = this.#parts;
    this.#forget();
    const keys = preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all(keys.map((key) => preferences.remove(key).catch(ignoreExpectedFailure)));
  }

  /** Resets when the viewer or playlist has changed. */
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
    void this.#parts.preferences.set(PREFIX + scope, this.#ids.map(String)).catch(ignoreExpectedFailure);
  }
}
