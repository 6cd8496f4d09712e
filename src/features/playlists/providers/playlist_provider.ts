import { ChangeNotifier } from '../../../core/change_notifier.ts';
import { Latest } from '../../../core/latest.ts';
import { toFailure } from '../../../core/services/failure.ts';
import type { CacheManager } from '../../../core/storage/cache_manager.ts';
import { cacheKey } from '../../../core/storage/cache_type.ts';
import { type Playlist, readPlaylistStatus } from '../services/playlist.ts';
import type { PlaylistService } from '../services/playlist_service.ts';

const CACHE_KEY = cacheKey('playlists');

/** The user's playlists and the one that is watched. */
export class PlaylistProvider extends ChangeNotifier {
  #playlists: readonly Playlist[] = [];
  #activePlaylist: Playlist | null = null;
  #isLoading = false;
  readonly #loads = new Latest();
  readonly #checkedAt = new Map<string, number>();

  constructor(
    private readonly service: PlaylistService,
    private readonly cache: CacheManager,
  ) {
    super();
  }

  get playlists() {
    return this.#playlists;
  }

  get activePlaylist() {
    return this.#activePlaylist;
  }

  get isLoading() {
    return this.#isLoading;
  }

  /** Never fails: what was there stays. */
  async loadPlaylists() {
    const load = this.#loads.next();
    this.#isLoading = true;
    this.notifyListeners();
    const answer = await Promise.all([this.service.getPlaylists(), this.service.getActivePlaylist()]).catch(
      toFailure,
    );
    if (!load.isCurrent) return;
    this.#isLoading = false;
    if (Array.isArray(answer)) {
      [this.#playlists, this.#activePlaylist] = answer;
      const [playlists, activePlaylist] = answer;
      void this.cache.setCached(CACHE_KEY, { playlists, activePlaylist }, 'playlists').catch(toFailure);
    }
    this.notifyListeners();
  }

  /** Whether the last answer, however old, named any. */
  async hasCachedPlaylists() {
    const cached = (await this.cache.getCached(CACHE_KEY, { ignoreExpiry: true })) as {
      playlists?: unknown;
    } | null;
    return Array.isArray(cached?.playlists) && cached.playlists.length > 0;
  }

  lastStatusAppliedAt(id: string) {
    return this.#checkedAt.get(id) ?? null;
  }

  /** Takes what a check of the provider found: { status, transient }. */
  applyPlaylistStatus(id: string, found: unknown) {
    const { status: word, transient } = (found ?? {}) as { status?: unknown; transient?: unknown };
    const status = readPlaylistStatus(word);
    const playlist = this.#playlists.find((each) => each.id === id);
    if (!playlist || isInValidation(playlist) || transient === true) return;
    if (status !== 'online' && status !== 'offline' && status !== 'warning') return;
    this.#checkedAt.set(id, Date.now());
    if (status === playlist.status) return;
    const changed = { ...playlist, status };
    this.#playlists = this.#playlists.map((each) => (each === playlist ? changed : each));
    if (this.#activePlaylist?.id === id) this.#activePlaylist = changed;
    this.notifyListeners();
  }

  resetPlaylistProvider() {
    this.#loads.cancel();
    this.#playlists = [];
    this.#activePlaylist = null;
    this.#isLoading = false;
    this.#checkedAt.clear();
    this.notifyListeners();
  }
}

/** Nobody knows yet whether it works. */
export const isInValidation = ({ status }: Playlist) => status === 'validating' || status === 'pending';
