import { toFailure } from '../../../core/services/failure.ts';
import type { PreferencesStore, SecureStore } from '../../../platform/platform.ts';
import { isObject, textOf } from '../../../sources/catalogue/row_facts.ts';
import { xtreamCredentials } from '../../../sources/xtream/xtream_credentials.ts';
import { type Playlist, readLiveFormat, readPlaylistType } from './playlist.ts';
import type { PlaylistSource } from './playlist_source.ts';

const FACTS = 'boot_active_';
const PASSWORD = 'boot_xtream_pw_';

export interface BootSnapshotOptions {
  preferences: PreferencesStore;
  secrets: SecureStore;
  userId: () => string | null;
}

/**
 * The login of the active playlist, for a start on which the backend has not answered yet. One for each user; never
 * fails, since the backend tells all of it again.
 */
export class BootSnapshot {
  /** One change after the other: a password must never stand beside the server of another playlist. */
  #writes: Promise<unknown> = Promise.resolve();

  constructor(private readonly options: BootSnapshotOptions) {}

  save(playlist: Playlist) {
    const { preferences, secrets } = this.options;
    return this.#write(async (userId) => {
      if (this.#facts(userId)?.id !== playlist.id) await secrets.delete(PASSWORD + userId);
      const facts = {
        id: playlist.id,
        name: playlist.name,
        type: playlist.type,
        // Both may hold a login, which has no place among the preferences.
        url: null,
        macAddress: null,
        username: playlist.xtreamUsername ?? playlist.username,
        host: playlist.xtreamHost,
        liveUrlFormat: playlist.liveUrlFormat,
      };
      await preferences.set(FACTS + userId, JSON.stringify(facts));
      if (playlist.xtreamPassword) await secrets.write(PASSWORD + userId, playlist.xtreamPassword);
    });
  }

  clear() {
    const { preferences, secrets } = this.options;
    return this.#write(async (userId) => {
      await secrets.delete(PASSWORD + userId);
      await preferences.remove(FACTS + userId);
    });
  }

  /** Of every user who was ever signed in here. */
  clearAll() {
    const { preferences, secrets } = this.options;
    return this.#queue(async () => {
      for (const key of preferences.keys().filter((each) => each.startsWith(FACTS))) {
        await secrets.delete(PASSWORD + key.slice(FACTS.length));
        await preferences.remove(key);
      }
    });
  }

  /** Null unless it is enough to ask the provider. */
  async read(): Promise<PlaylistSource | null> {
    const userId = this.options.userId();
    const facts = userId === null ? null : this.#facts(userId);
    if (!facts || readPlaylistType(facts.type) !== 'xtream') return null;
    const password = await this.options.secrets.read(PASSWORD + userId).catch(ignore);
    const [playlistId, host, username] = [facts.id, facts.host, facts.username].map(textOf);
    if (!playlistId || !host || !username || !password) return null;
    const liveFormat = readLiveFormat(facts.liveUrlFormat) ?? undefined;
    return {
      type: 'xtream',
      playlistId,
      account: xtreamCredentials(host, username, password, liveFormat),
    };
  }

  #facts(userId: string) {
    try {
      const facts: unknown = JSON.parse(this.options.preferences.getText(FACTS + userId) ?? 'null');
      return isObject(facts) ? facts : null;
    } catch {
      return null; // as if there were none: the next save replaces it
    }
  }

  #write(change: (userId: string) => Promise<void>) {
    const userId = this.options.userId();
    return userId === null ? Promise.resolve() : this.#queue(() => change(userId));
  }

  #queue(change: () => Promise<void>) {
    const done = this.#writes.then(change).catch(ignore);
    this.#writes = done;
    return done;
  }
}

const ignore = (error: unknown) => {
  toFailure(error);
  return null;
};
