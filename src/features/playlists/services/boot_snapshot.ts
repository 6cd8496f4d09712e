import { bootActiveKey, bootXtreamPasswordKey } from '#core/auth/boot_snapshot_keys.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject, textOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences, Secrets } from '#platform/platform.ts';
import { xtreamCredentials } from '#provider/xtream/xtream_credentials.ts';
import { type Playlist, readLiveFormat, readPlaylistType } from './playlist.ts';
import type { ProviderLogin } from './provider_login.ts';

export interface BootSnapshotOptions {
  preferences: Preferences;
  secrets: Secrets;
  userId: () => string | null;
}

/**
 * Stores each user's active login, so that the application can start before the backend responds. It never
 * rejects, because the backend supplies the same data again.
 */
export class BootSnapshot {
  /** Writes are serialised, so that a password is never stored with another playlist's server. */
  #writes: Promise<unknown> = Promise.resolve();
  #lastUser: string | null = null;

  constructor(private readonly options: BootSnapshotOptions) {}

  save(playlist: Playlist) {
    const { preferences, secrets } = this.options;
    return this.#write(async (userId) => {
      if (this.#facts(userId)?.id !== playlist.id) await secrets.delete(bootXtreamPasswordKey(userId));
      const facts = {
        id: playlist.id,
        name: playlist.name,
        type: playlist.type,
        // Both may contain a login, which must not be stored in the preferences.
        url: null,
        macAddress: null,
        username: playlist.xtreamUsername ?? playlist.username,
        host: playlist.xtreamHost,
        liveUrlFormat: playlist.liveUrlFormat,
      };
      await preferences.set(bootActiveKey(userId), JSON.stringify(facts));
      if (playlist.xtreamPassword)
        await secrets.write(bootXtreamPasswordKey(userId), playlist.xtreamPassword);
    });
  }

  clear() {
    return this.#write((userId) => this.#clear(userId));
  }

  /** Called at sign-out. Also removes what pending writes store. */
  forget() {
    const userId = this.#lastUser;
    return userId === null ? Promise.resolve() : this.#queue(() => this.#clear(userId));
  }

  /** Returns null unless the snapshot has everything needed to reach the provider. */
  async read(): Promise<ProviderLogin | null> {
    const userId = this.options.userId();
    if (userId === null) return null;
    const facts = this.#facts(userId);
    if (!facts || readPlaylistType(facts.type) !== 'xtream') return null;
    const password = await this.options.secrets.read(bootXtreamPasswordKey(userId)).catch(ignore);
    const [playlistId, host, username] = [facts.id, facts.host, facts.username].map(textOf);
    if (!playlistId || !host || !username || !password) return null;
    const liveFormat = readLiveFormat(facts.liveUrlFormat) ?? undefined;
    return {
      type: 'xtream',
      playlistId,
      account: xtreamCredentials(host, username, password, liveFormat),
    };
  }

  /** A damaged snapshot counts as missing; the next save replaces it. */
  #facts(userId: string) {
    const facts = parseJson(this.options.preferences.getText(bootActiveKey(userId)));
    return isObject(facts) ? facts : null;
  }

  async #clear(userId: string) {
    await this.options.secrets.delete(bootXtreamPasswordKey(userId));
    await this.options.preferences.remove(bootActiveKey(userId));
  }

  #write(change: (userId: string) => Promise<void>) {
    const userId = this.options.userId();
    if (userId === null) return Promise.resolve();
    this.#lastUser = userId;
    return this.#queue(() => change(userId));
  }

  #queue(change: () => Promise<void>) {
    const done = this.#writes.then(change).catch(ignore);
    this.#writes = done;
    return done;
  }
}

const ignore = (error: unknown) => {
  ignoreExpectedFailure(error);
  return null;
};
