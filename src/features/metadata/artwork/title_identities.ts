import { parseJson } from '#core/parse_json.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import type { Files } from '#platform/platform.ts';
import { SavedMap } from './saved_map.ts';

const MOST_SAVED = 4000;
const NOT_FOUND = 0;
const NONE: readonly never[] = [];

type ListedTitle = Pick<KnownTitle, 'kind'> &
  Partial<Pick<KnownTitle, 'listedName' | 'year' | 'item'>> & {
    /** The playlist of a saved title without `item`, unless that is the active one. */
    readonly savedFrom?: string;
  };

/** How a title's TMDB id was found, the surest way first. A guess may be another title of the same name. */
export type IdSource = 'details' | 'search' | 'guess';

/** A title whose playlist names no TMDB id, with the id that has been found for it. */
export interface IdentifiedTitle {
  readonly listedName: string;
  readonly year: number | null;
  readonly tmdbId: number;
  readonly source: IdSource;
}

/** The TMDB ids that have been found for the titles of playlists without them, kept across restarts. */
export class TitleIdentities {
  readonly #ids: SavedMap<number>;
  /** The titles of each list by their keys, so that a new one does not cost reading all keys again. */
  readonly #lists = new Map<string, Map<string, IdentifiedTitle>>();
  #loaded: Promise<void> | null = null;
  #revision = 0;

  constructor(
    files: Pick<Files, 'read' | 'write'>,
    private readonly activePlaylistId: () => string | null,
  ) {
    this.#ids = new SavedMap({
      files,
      path: 'cache/title_identities.json',
      read: (json) => (typeof json === 'number' ? json : null),
      mostEntries: MOST_SAVED,
      saveDelayMs: 3000,
    });
  }

  /** Increases whenever `of` may return something else. */
  get revision() {
    return this.#revision;
  }

  load() {
    this.#loaded ??= this.#ids.load().then(() => {
      for (const [key, tmdbId] of this.#ids.entries()) this.#addToList(key, tmdbId);
    });
    return this.#loaded;
  }

  get(title: ListedTitle) {
    return this.#ids.get(identityKeyOf(title) ?? this.#savedKeyOf(title)) || null;
  }

  /**
   * Whether nothing is left to ask for: the search has failed, or the title does not come from a playlist.
   */
  isSettled(title: ListedTitle) {
    const key = identityKeyOf(title);
    return key === null || this.#ids.get(key) === NOT_FOUND;
  }

  /** Null says that film data does not know the title. */
  set(title: ListedTitle, tmdbId: number | null) {
    const key = identityKeyOf(title);
    if (key === null || this.#ids.get(key) === (tmdbId ?? NOT_FOUND)) return;
    this.#ids.set(key, tmdbId ?? NOT_FOUND);
    this.#addToList(key, tmdbId ?? NOT_FOUND);
    if (tmdbId) this.#ids.set(this.#savedKeyOf(title), tmdbId);
  }

  /** The titles of a playlist that have been identified. */
  of(playlistId: string, kind: TitleKind): Iterable<IdentifiedTitle> {
    return this.#lists.get(listKey(playlistId, kind))?.values() ?? NONE;
  }

  clear() {
    this.#ids.clear();
    this.#lists.clear();
    this.#revision++;
  }

  dispose() {
    this.#ids.dispose();
  }

  #addToList(key: string, tmdbId: number) {
    const [playlistId, kind, listedName, year] = (parseJson(key) ?? []) as Partial<Key>;
    // Saved titles have shorter keys.
    if (!playlistId || !kind || !listedName || year === undefined) return;
    this.#revision++;
    const list = this.#lists.get(listKey(playlistId, kind)) ?? new Map<string, IdentifiedTitle>();
    this.#lists.set(listKey(playlistId, kind), list);
    if (tmdbId === NOT_FOUND) list.delete(key);
    else list.set(key, { listedName, year, tmdbId, source: 'search' });
  }

  /**
   * For progress, bookmarks and downloads, which were saved under the playlist's name
   * before the title had been found.
   */
  #savedKeyOf({ item, savedFrom, kind, listedName }: ListedTitle) {
    return JSON.stringify([item?.playlistId ?? savedFrom ?? this.activePlaylistId(), kind, listedName]);
  }
}

type Key = [playlistId: string, kind: TitleKind, listedName: string, year?: number | null];
const listKey = (playlistId: string, kind: TitleKind) => `${kind} ${playlistId}`;

/** Null for a title that does not come from a playlist. */
export const identityKeyOf = ({ item, kind, listedName, year }: ListedTitle) =>
  item && listedName ? JSON.stringify([item.playlistId, kind, listedName, year ?? null] satisfies Key) : null;
