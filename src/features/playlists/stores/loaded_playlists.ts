import { parseJson } from '#core/parse_json.ts';
import { isObject, rowOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';
import { stableNumber } from '#text/stable_number.ts';
import { hasSameContent, type Playlist, type PlaylistSource, sourceFrom } from '../services/playlist.ts';

const KEY = 'loaded_playlists';
/** Enough to notice another address or login, and too little to find out by trial which MAC address it was. */
const DIGESTS = 2 ** 16;

const digestOf = (value: string | null) => (value ? stableNumber(value) % DIGESTS : null);

/**
 * Remembers, also across starts, for which playlist the features have last loaded, and from where the lists of each
 * playlist were read: at another address, ids mean other streams.
 */
export class LoadedPlaylists {
  /** Null when no playlist was active, undefined while nothing has been loaded. */
  #lastId: string | null | undefined;
  #sources: ReadonlyMap<string, PlaylistSource> = new Map();

  constructor(private readonly preferences: Preferences) {
    const stored = parseJson(preferences.getText(KEY));
    if (!isObject(stored)) return;
    this.#lastId = textOf(stored.lastId);
    this.#sources = new Map(
      Object.entries(rowOf(stored.sources)).map(([id, source]) => {
        const row = rowOf(source);
        return [id, sourceFrom((field) => wholeNumberOf(row[field]))];
      }),
    );
  }

  /** False after a sign-in: the features are about to load for the first time. */
  get isKnown() {
    return this.#lastId !== undefined;
  }

  isLast(playlist: Playlist | null) {
    return this.#lastId === (playlist?.id ?? null) && !(playlist && this.hasMoved(playlist));
  }

  /** Whether its stored lists come from another address or login. */
  hasMoved(playlist: Playlist) {
    const source = this.#sources.get(playlist.id);
    return source !== undefined && !hasSameContent(source, digestsOf(playlist));
  }

  remember(playlist: Playlist | null) {
    const before = this.#toText();
    this.#lastId = playlist?.id ?? null;
    if (playlist) {
      // What this record leaves out is still known from an earlier one.
      const known = this.hasMoved(playlist) ? undefined : this.#sources.get(playlist.id);
      const digests = digestsOf(playlist);
      const source = sourceFrom((field) => digests[field] ?? known?.[field] ?? null);
      this.#sources = new Map(this.#sources).set(playlist.id, source);
    }
    const text = this.#toText();
    // Unless it is written, the next start loads more than it has to.
    if (text !== before) void this.preferences.set(KEY, text).catch(ignoreExpectedFailure);
  }

  /** Called at sign-out. */
  forget() {
    this.#lastId = undefined;
    this.#sources = new Map();
    return this.preferences.remove(KEY);
  }

  #toText() {
    return JSON.stringify({ lastId: this.#lastId, sources: Object.fromEntries(this.#sources) });
  }
}

const digestsOf = (playlist: Playlist) => sourceFrom((field) => digestOf(playlist[field]));
