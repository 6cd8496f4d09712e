import { bootLiveFavouritesKey } from '#core/auth/boot_snapshot_keys.ts';
import { ChangeNotifier } from '#core/change_notifier.ts';
import { toFailure } from '#core/services/failure.ts';
import { Turns } from '#core/turns.ts';
import type { PreferencesStore } from '#platform/platform.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { favoriteKey } from '#text/channel_names.ts';
import type { LiveTvService } from './live_tv_service.ts';

/** Who watches. */
export interface Viewer {
  readonly userId: string | null;
  readonly profileId: string | null;
}
export interface LiveFavoritesParts {
  service: Pick<LiveTvService, 'getLiveFavorites' | 'addLiveFavorite' | 'removeLiveFavorite'>;
  preferences: PreferencesStore;
  viewer: () => Viewer;
}

/** The favourite channels of the viewer, by keys that all qualities of a channel share. */
export class LiveFavorites extends ChangeNotifier {
  readonly #parts: LiveFavoritesParts;
  /** As far as the backend has told. */
  #confirmed: ReadonlySet<string> = new Set();
  /** What the viewer changed and the backend has not confirmed yet. */
  readonly #edits = new Map<string, { isFavorite: boolean }>();
  #keys: ReadonlySet<string> = new Set();
  #viewer: Viewer;
  #isLoading = false;
  readonly #turns = new Turns();

  constructor(parts: LiveFavoritesParts) {
    super();
    this.#parts = parts;
    this.#viewer = parts.viewer();
  }

  get keys() {
    return this.#keys;
  }
  get isLoading() {
    return this.#isLoading;
  }

  has(channel: LiveChannel) {
    return this.#keys.size > 0 && this.#keys.has(favoriteKey(channel));
  }

  /** Those of the last start at once, then what the backend knows. Keeps them when it cannot be asked. */
  async load() {
    this.followViewer();
    if (this.#isLoading) return;
    this.#isLoading = true;
    const { service, preferences } = this.#parts;
    const viewer = this.#viewer;
    const { userId, profileId } = viewer;
    const snapshotKey = userId && profileId ? bootLiveFavouritesKey(userId, profileId) : null;
    const snapshot = (snapshotKey && preferences.getTexts(snapshotKey)) || [];
    if (this.#keys.size === 0 && snapshot.length > 0) this.#confirm(new Set(snapshot));
    else this.notifyListeners();
    try {
      const keys = await this.#turns.take(turnOf(profileId), async () =>
        viewer === this.#viewer ? service.getLiveFavorites(profileId) : null,
      );
      if (keys === null || viewer !== this.#viewer) return;
      this.#confirm(new Set(keys));
      if (snapshotKey) void preferences.set(snapshotKey, keys).catch(toFailure);
    } catch (error) {
      toFailure(error);
    } finally {
      if (viewer === this.#viewer) {
        this.#isLoading = false;
        this.notifyListeners();
      }
    }
  }

  /** Shown at once, and taken back when the backend refuses it. Answers whether it stays. */
  async toggle(channel: LiveChannel) {
    const key = favoriteKey(channel);
    if (key === '') return false;
    this.followViewer();
    const { service } = this.#parts;
    const viewer = this.#viewer;
    const { userId, profileId } = viewer;
    const edit = { isFavorite: !this.#keys.has(key) };
    this.#edits.set(key, edit);
    this.#show();
    const isSaved = await this.#turns
      .take(turnOf(profileId), async () => {
        // Another profile may be in use by now, but no other user.
        if (this.#parts.viewer().userId !== userId) return false;
        if (edit.isFavorite) await service.addLiveFavorite(channel, profileId);
        else await service.removeLiveFavorite(key, profileId);
        return true;
      })
      .catch((error) => {
        toFailure(error);
        return false;
      });
    if (viewer !== this.#viewer) return isSaved;
    if (isSaved) {
      const confirmed = new Set(this.#confirmed);
      if (edit.isFavorite) confirmed.add(key);
      else confirmed.delete(key);
      this.#confirmed = confirmed;
    }
    if (this.#edits.get(key) === edit) this.#edits.delete(key);
    this.#show();
    return isSaved;
  }

  /** Nothing of the last viewer stays, and what is under way for him does not arrive any more. */
  followViewer() {
    const viewer = this.#parts.viewer();
    const isSame = viewer.userId === this.#viewer.userId && viewer.profileId === this.#viewer.profileId;
    if (isSame) return;
    this.#viewer = viewer;
    this.#isLoading = false;
    this.#edits.clear();
    this.#confirm(new Set());
  }

  #confirm(keys: ReadonlySet<string>) {
    this.#confirmed = keys;
    this.#show();
  }

  #show() {
    const keys = new Set(this.#confirmed);
    for (const [key, { isFavorite }] of this.#edits)
      if (isFavorite) keys.add(key);
      else keys.delete(key);
    this.#keys = keys;
    this.notifyListeners();
  }
}

const turnOf = (profileId: string | null) => profileId ?? '';
