import { parseJson } from '#core/parse_json.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import type { Files } from '#platform/platform.ts';
import { lastsDays, SavedMap } from './saved_map.ts';

const MOST_SAVED = 10_000;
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

/**
 * A plain number was found by comparing names, which is a guess unless the year was the same. Earlier
 * versions stored every id like this.
 */
type SavedId = number | readonly [tmdbId: number, source: IdSource];

interface Identity extends IdentifiedTitle {
  /** A guess that no search among all titles of that name has confirmed. */
  readonly isUnchecked: boolean;
}

/** The TMDB ids that have been found for the titles of playlists without them, kept across restarts. */
export class TitleIdentities {
  readonly #saved: SavedMap<SavedId>;
  /** By playlist and kind, then by name. Titles of one name differ in their year. */
  #lists = new Map<string, Map<string, readonly Identity[]>>();
  #loaded: Promise<void> | null = null;
  #revision = 0;

  constructor(
    files: Pick<Files, 'read' | 'write'>,
    private readonly activePlaylistId: () => string | null,
  ) {
    this.#saved = new SavedMap({
      files,
      path: 'cache/title_identities.json',
      read: readSavedId,
      mostEntries: MOST_SAVED,
      saveDelayMs: 3000,
      lastsDays: (saved) => (saved === NOT_FOUND ? lastsDays(false) : Number.POSITIVE_INFINITY),
    });
  }

  /** Increases whenever `of` may return something else. */
  get revision() {
    return this.#revision;
  }

  /** Await it before `set`, which compares with what is known. */
  load() {
    this.#loaded ??= this.#read();
    return this.#loaded;
  }

  /** Progress, bookmarks and downloads have no `item`, only the playlist's name, and some of them a year. */
  find(title: ListedTitle): IdentifiedTitle | null {
    const { year, item } = title;
    const namesakes = this.#namesakesOf(title).filter(({ tmdbId }) => tmdbId !== NOT_FOUND);
    if (item) return namesakes.find((one) => one.year === (year ?? null)) ?? null;
    const possible = namesakes.filter((one) => !year || !one.year || Math.abs(one.year - year) <= 1);
    const most = Math.max(...possible.map(surenessOf));
    const [surest, ...others] = possible.filter((one) => surenessOf(one) === most);
    return surest && others.every(({ tmdbId }) => tmdbId === surest.tmdbId) ? surest : null;
  }

  get(title: ListedTitle) {
    return this.find(title)?.tmdbId ?? null;
  }

  /** Whether nothing is left to ask for: the search has failed, or the title does not come from a playlist. */
  isSettled(title: ListedTitle) {
    return !isListed(title) || this.#identityOf(title)?.tmdbId === NOT_FOUND;
  }

  /** Whether the search that did not find the title should be repeated. */
  isOld(title: ListedTitle) {
    const key = identityKeyOf(title);
    return key !== null && this.#saved.isOld(key);
  }

  /** Whether a search may still tell that the id belongs to another title of that name. */
  isUnchecked(title: ListedTitle) {
    return this.#identityOf(title)?.isUnchecked ?? false;
  }

  /**
   * A surer source replaces a less sure one, never the other way round. Leave it out for an id that was found
   * by comparing names. Null says that a search has not found the title.
   */
  set(title: ListedTitle, tmdbId: number | null, source?: IdSource) {
    const key = identityKeyOf(title);
    if (key === null) return;
    const known = this.#identityOf(title);
    const found = tmdbId && source ? ([tmdbId, source] as const) : (tmdbId ?? NOT_FOUND);
    // A search without a result does not refute an id, but need not be repeated.
    const saved = tmdbId === null && known?.isUnchecked ? ([known.tmdbId, 'guess'] as const) : found;
    const identity = identityFrom(title.listedName!, title.year ?? null, saved);
    const gain = known ? surenessOf(identity) - surenessOf(known) : 1;
    if (gain < 0 || (gain === 0 && (!source || identity.tmdbId === known?.tmdbId))) {
      if (tmdbId === null) this.#saved.renew(key);
      return;
    }
    this.#saved.set(key, saved);
    this.#add(listKey(title.item!.playlistId, title.kind), identity);
    if (identity.tmdbId !== known?.tmdbId || identity.source !== known.source) this.#revision++;
  }

  /** The titles of a playlist that have been identified. */
  *of(playlistId: string, kind: TitleKind): Iterable<IdentifiedTitle> {
    for (const namesakes of this.#lists.get(listKey(playlistId, kind))?.values() ?? NONE)
      for (const title of namesakes) if (title.tmdbId !== NOT_FOUND) yield title;
  }

  clear() {
    this.#saved.clear();
    this.#lists = new Map();
    this.#revision++;
  }

  dispose() {
    this.#saved.dispose();
  }

  async #read() {
    await this.#saved.load();
    const lists = this.#lists;
    const slices = new TimeSlices();
    for (const [key, saved] of [...this.#saved.entries()]) {
      await slices.rest();
      if (this.#lists !== lists) return;
      const title = readKey(key);
      if (!title) continue;
      const [playlistId, kind, listedName, year] = title;
      const list = listKey(playlistId, kind);
      if (year !== undefined) {
        this.#add(list, identityFrom(listedName, year, saved));
        continue;
      }
      // Earlier versions stored each id once more without the year, for progress and bookmarks.
      this.#saved.delete(key);
      if (typeof saved === 'number' && !lists.get(list)?.has(listedName))
        this.set({ kind, listedName, item: { playlistId, id: '' } }, saved);
    }
    this.#revision++;
  }

  #add(list: string, identity: Identity) {
    const names = this.#lists.get(list) ?? new Map<string, readonly Identity[]>();
    this.#lists.set(list, names);
    const others = names.get(identity.listedName)?.filter(({ year }) => year !== identity.year) ?? NONE;
    names.set(identity.listedName, [...others, identity]);
  }

  #namesakesOf({ item, savedFrom, kind, listedName }: ListedTitle) {
    const playlistId = item?.playlistId ?? savedFrom ?? this.activePlaylistId() ?? '';
    return this.#lists.get(listKey(playlistId, kind))?.get(listedName ?? '') ?? NONE;
  }

  #identityOf(title: ListedTitle): Identity | undefined {
    return this.#namesakesOf(title).find(({ year }) => year === (title.year ?? null));
  }
}

type Key = [playlistId: string, kind: TitleKind, listedName: string, year?: number | null];

function readKey(text: string) {
  const key = parseJson(text);
  const [playlistId, , listedName]: unknown[] = Array.isArray(key) ? key : [];
  return typeof playlistId === 'string' && typeof listedName === 'string' ? (key as Key) : null;
}

const listKey = (playlistId: string, kind: TitleKind) => `${kind} ${playlistId}`;

const isListed = ({ item, listedName }: ListedTitle) => Boolean(item && listedName);

/** Null for a title that does not come from a playlist. */
export const identityKeyOf = ({ item, kind, listedName, year }: ListedTitle) =>
  item && listedName ? JSON.stringify([item.playlistId, kind, listedName, year ?? null] satisfies Key) : null;

const SURENESS = { guess: 2, search: 3, details: 4 } satisfies Record<IdSource, number>;

const surenessOf = ({ tmdbId, source, isUnchecked }: Identity) =>
  tmdbId === NOT_FOUND ? 0 : isUnchecked ? 1 : SURENESS[source];

function identityFrom(listedName: string, year: number | null, saved: SavedId): Identity {
  const [tmdbId, source] = typeof saved === 'number' ? [saved] : saved;
  const isUnchecked = !source && !year && tmdbId !== NOT_FOUND;
  return { listedName, year, tmdbId, source: source ?? (year ? 'search' : 'guess'), isUnchecked };
}

function readSavedId(json: unknown): SavedId | null {
  if (typeof json === 'number') return json;
  const [tmdbId, source]: unknown[] = Array.isArray(json) ? json : [];
  return typeof tmdbId === 'number' && Object.hasOwn(SURENESS, String(source))
    ? [tmdbId, source as IdSource]
    : null;
}
