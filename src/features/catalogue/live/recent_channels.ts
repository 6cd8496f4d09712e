import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import type { LiveTvService } from './live_tv_service.ts';

const PREFIX = 'live_recents_';
const MOST = 12;

export interface RecentChannel {
  readonly id: number;
  /** Stands for the channel's name, because providers renumber their channels. Null in older entries. */
  readonly key: string | null;
}

export interface RecentChannelsParts {
  service: Pick<LiveTvService, 'fetchRecentChannels'>;
  preferences: Preferences;
  /** Identifies the viewer and playlist. Stream ids are only meaningful within one playlist. */
  scope: () => string | null;
  /** The channel in the playlist in use, which may have another number by now. Null if that lacks it. */
  find: (recent: RecentChannel) => object | null;
}

/** The recently watched channels, most recent first. */
export class RecentChannels extends ChangeNotifier {
  readonly #parts: RecentChannelsParts;
  #channels: readonly RecentChannel[] = [];
  /** Channels watched in this run, by scope. The backend may not know about them yet. */
  readonly #justWatched = new Map<string, readonly RecentChannel[]>();
  #loadedScope: string | null = null;
  /** The backend has not answered, so the next load asks again. */
  #hasFailed = false;
  readonly #loads = new Latest();

  constructor(parts: RecentChannelsParts) {
    super();
    this.#parts = parts;
  }

  get channels() {
    return this.#channels;
  }
  /** True when the stored channels of the present viewer and playlist have been read. */
  get isRead() {
    return this.#loadedScope !== null && this.#loadedScope === this.#parts.scope();
  }

  /** Loads once per viewer and playlist, and again after a failure. This device's copy is shown until the backend answers. */
  async load() {
    const scope = this.#parts.scope();
    const isOther = scope !== this.#loadedScope;
    if (!isOther && !this.#hasFailed) return;
    if (scope === null) return this.reset();
    if (isOther) this.#readStored(scope);
    this.#hasFailed = false;
    const load = this.#loads.next();
    const told = await this.#parts.service.fetchRecentChannels(MOST).catch(orNull);
    if (!load.isCurrent) return;
    this.#hasFailed = told === null;
    if (!told) return;
    const known = told.filter((recent) => this.#parts.find(recent) !== null);
    // Another device may have switched playlists, in which case the backend returns ids of that playlist.
    if (known.length > 0 || told.length === 0)
      this.#keep(scope, [...(this.#justWatched.get(scope) ?? []), ...known]);
  }

  /** Loads them again when some may have been taken out of the history, here or on another device. */
  reload() {
    this.#loadedScope = null;
    this.#justWatched.clear();
    return this.load();
  }

  record(channel: RecentChannel) {
    const scope = this.#parts.scope();
    if (scope === null) return;
    if (scope !== this.#loadedScope) void this.load();
    this.#justWatched.set(scope, [channel, ...(this.#justWatched.get(scope) ?? [])].slice(0, MOST));
    this.#keep(scope, [channel, ...this.#channels]);
  }

  /** Clears them for all viewers of this device. */
  async clear() {
    const { preferences } = this.#parts;
    this.#justWatched.clear();
    this.reset();
    const keys = preferences.keys().filter((key) => key.startsWith(PREFIX));
    await Promise.all(keys.map((key) => preferences.remove(key).catch(ignoreExpectedFailure)));
  }

  /** Resets when the viewer or playlist has changed. */
  followScope() {
    if (this.#loadedScope !== this.#parts.scope()) this.reset();
  }

  reset() {
    this.#loadedScope = null;
    this.#loads.cancel();
    this.#channels = [];
    this.notifyListeners();
  }

  #readStored(scope: string) {
    this.#loadedScope = scope;
    const stored = this.#parts.preferences.getTexts(PREFIX + scope) ?? [];
    this.#channels = stored.flatMap((text) => {
      const [, id, key = null] = /^(\d+)(?: (.+))?$/.exec(text) ?? [];
      return id ? [{ id: Number(id), key }] : [];
    });
    this.notifyListeners();
  }

  #keep(scope: string, channels: readonly RecentChannel[]) {
    const found = channels.map((recent) => this.#parts.find(recent) ?? textOf(recent));
    this.#channels = channels.filter((_, at) => found.indexOf(found[at]!) === at).slice(0, MOST);
    this.notifyListeners();
    const texts = this.#channels.map(textOf);
    void this.#parts.preferences.set(PREFIX + scope, texts).catch(ignoreExpectedFailure);
  }
}

const textOf = ({ id, key }: RecentChannel) => (key ? `${id} ${key}` : String(id));
