import { addTo } from '#core/add_to.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { doAtOnce, doInSlices, type SlicedWork } from '#core/time_slices.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import { areOneTitle, divideTitles, nameKeysOf } from '#text/same_title.ts';
import type { IndexedTitles } from '../stores/indexed_titles.ts';
import type { CatalogueTitle } from '../stores/title_index.ts';
import { TmdbIds } from '../stores/tmdb_ids.ts';
import { FoundIds, type FoundIdsParts } from './found_ids.ts';
import { titlesOfSameNames } from './same_names.ts';

/** The entries of each title that has several, by the id of each of them. */
type Groups<Title> = ReadonlyMap<number, readonly Title[]>;

/** A list whose entries have been compared by the ids that it names. */
export interface ComparedList<Title extends CatalogueTitle> {
  readonly ids: TmdbIds<Title>;
  readonly groups: Groups<Title>;
}

interface TitleGroupsParts<Title extends CatalogueTitle> extends Omit<FoundIdsParts<Title>, 'lookups'> {
  /** Without film data nobody finds ids. Equal names make one title then. */
  readonly hasFilmData: () => boolean;
  readonly itemById: (id: number) => Title | null;
  readonly index: Pick<IndexedTitles<Title>, 'lookups' | 'namesakes' | 'readLanguages' | 'stillListed'>;
  readonly work: Pick<ProviderWork, 'run'>;
}

const NONE: readonly never[] = [];
const IDS_IN_A_STEP = 20;
/** `merge` looks up so many new ids at once. More are read in the background, and count from a later screen on. */
const MOST_AT_ONCE = 200;

export function* compareList<Title extends CatalogueTitle>(
  titles: readonly Title[],
): SlicedWork<ComparedList<Title>> {
  const ids = yield* TmdbIds.read(titles);
  const groups = new Map<number, readonly Title[]>();
  let steps = 0;
  for (const entries of ids.shared()) {
    if (++steps % IDS_IN_A_STEP === 0) yield;
    for (const title of divideTitles(entries))
      if (title.length > 1) for (const { id } of title) groups.set(id, title);
  }
  return { ids, groups };
}

/**
 * Tells which entries of a list are the same film or series. Those that share an id of the list's own are
 * known when it is shown. Others turn out to be the same later: when an id is found for them or, without film
 * data, when their names have been read. That waits for `merge`, so that no tile disappears in front of the
 * viewer.
 */
export class TitleGroups<Title extends CatalogueTitle> {
  #list: ComparedList<Title> = doAtOnce(compareList<Title>([]));
  #groups: Groups<Title> = this.#list.groups;
  /** What `merge` has joined beside the list's own ids. */
  #joined: readonly (readonly Title[])[] = NONE;
  readonly #found: FoundIds<Title>;
  /** Null until the list has been indexed. */
  #sameNames: readonly (readonly Title[])[] | null = null;
  #mergedFrom: readonly unknown[] = NONE;
  #preparing: Promise<void> | null = null;

  constructor(private readonly parts: TitleGroupsParts<Title>) {
    this.#found = new FoundIds({ ...parts, lookups: parts.index.lookups });
  }

  /** An object that is replaced whenever entries have been joined or parted. */
  get current(): object {
    return this.#groups;
  }

  get isEmpty() {
    return this.#groups.size === 0;
  }

  /** The entries of each title that has several. */
  get all(): Iterable<readonly Title[]> {
    return new Set(this.#groups.values());
  }

  /** Takes a new list. What was one title in the former one stays so until `merge`. */
  use(list: ComparedList<Title>) {
    const { index } = this.parts;
    this.#list = list;
    this.#sameNames = null;
    this.#found.forgetEntries();
    this.#joined = this.#joined.map(index.stillListed).filter((title) => title.length > 1);
    this.#groups = unite(list.groups, this.#joined);
  }

  /** Call it when the list belongs to another playlist. */
  reset() {
    this.#joined = NONE;
    this.#found.reset();
  }

  /** Call it when the list has been indexed. Resolves when `merge` can join what is known by now. */
  prepare() {
    this.#preparing = this.#prepare(this.#list);
    return this.#preparing;
  }

  /** Resolves when no `prepare` is running. */
  async prepared() {
    await this.#preparing;
  }

  /** Joins what has turned out to be one title, and parts what has not. Returns whether that changes anything. */
  merge() {
    const found = this.#found;
    if (!this.#sameNames) return false;
    if (found.isOutdated && found.newCount > MOST_AT_ONCE) {
      void this.prepare();
      return false;
    }
    if (found.isOutdated) doAtOnce(found.read());
    const from = [found.byId, this.#sameNames];
    if (from.every((each, at) => each === this.#mergedFrom[at])) return false;
    this.#mergedFrom = from;
    const joined = [...this.#titlesOfFoundIds(), ...this.#sameNames];
    if (areSame(joined, this.#joined)) return false;
    this.#joined = joined;
    this.#groups = unite(this.#list.groups, joined);
    return true;
  }

  /** All entries of the same title, in no particular order. */
  of(entry: Title): readonly Title[] {
    const listed = this.parts.itemById(entry.id);
    if (listed) return this.#groups.get(listed.id) ?? [listed];
    // A small device holds only a part of the list. The entry can come from the search pool.
    const others = entry.tmdbId ? this.withTmdbId(entry.tmdbId) : NONE;
    return divideTitles([entry, ...others]).find((title) => title.includes(entry))!;
  }

  /** Whether two entries are one title. It recognises those, too, that `merge` has yet to join. */
  readonly areOne = (a: CatalogueTitle, b: CatalogueTitle) => {
    if (a.kind !== b.kind || a.id === b.id) return a.kind === b.kind;
    const { itemById } = this.parts;
    const [one, other] = [itemById(a.id), itemById(b.id)];
    if (one && other) {
      if (one === other || this.#groups.get(one.id)?.includes(other)) return true;
      if (one.tmdbId && other.tmdbId) return false;
    }
    const tmdbId = this.sureTmdbIdOf(one ?? a);
    const isSameId = tmdbId !== null && tmdbId === this.sureTmdbIdOf(other ?? b);
    if (isSameId) return divideTitles([one ?? a, other ?? b]).length === 1;
    return this.#goesByNames && areOneTitle(one ?? a, other ?? b);
  };

  /**
   * The first titles of a ranking, each with those of its entries that were met on the way, and none of `shown`. Rows
   * need not wait for `merge`, because they read no more names than they show.
   */
  distinct(
    ranked: Iterable<Title>,
    most: number,
    shown: Iterable<Title> = NONE,
  ): readonly (readonly Title[])[] {
    const byKey = new Map<unknown, Title[][]>();
    const titleWith = (entry: Title) => {
      const keys = this.#keysOf(entry);
      const candidates = keys.flatMap<Title[]>((key) => byKey.get(key) ?? []);
      const known = candidates.find(([first]) => this.areOne(entry, first!));
      known?.push(entry);
      if (known) return known;
      const title = [entry];
      for (const key of keys) addTo(byKey, key, title);
      return title;
    };
    const above = new Set(Array.from(shown, titleWith));
    const taken = new Set<readonly Title[]>();
    for (const entry of ranked) {
      if (taken.size === most) break;
      const title = titleWith(entry);
      if (!above.has(title)) taken.add(title);
    }
    return [...taken];
  }

  /** Two entries of one title share one of them. */
  #keysOf(entry: Title): readonly unknown[] {
    const tmdbId = this.sureTmdbIdOf(entry);
    return [
      this.#groups.get(entry.id) ?? entry.id,
      ...(tmdbId === null ? NONE : [`tmdb ${tmdbId}`]),
      ...(this.#goesByNames ? nameKeysOf(entry) : NONE),
    ];
  }

  /** Without film data, until `merge` has joined equal names. */
  get #goesByNames() {
    return (
      !this.parts.hasFilmData() && (this.#sameNames === null || !this.#mergedFrom.includes(this.#sameNames))
    );
  }

  /** The id that the list names, else the one that was found, which can be a guess. */
  readonly tmdbIdOf = (entry: CatalogueTitle) => entry.tmdbId ?? this.#found.of(entry)?.tmdbId ?? null;

  /** The same, but null for a guess. */
  readonly sureTmdbIdOf = (entry: CatalogueTitle) => {
    if (entry.tmdbId) return entry.tmdbId;
    const found = this.#found.of(entry);
    return found && found.source !== 'guess' ? found.tmdbId : null;
  };

  /** All entries with that id, without those for which it is only a guess. */
  withTmdbId(tmdbId: number): readonly Title[] {
    const listed = this.#list.ids.with(tmdbId);
    const found = this.#found.byId.get(tmdbId);
    return found ? [...listed, ...this.parts.index.stillListed(found)] : listed;
  }

  async #prepare(list: ComparedList<Title>) {
    const { index, hasFilmData, work } = this.parts;
    await doInSlices(this.#found.read());
    const sameNames =
      this.#sameNames ??
      (hasFilmData()
        ? NONE
        : await titlesOfSameNames(index.namesakes(), work).catch(ignoreExpectedFailure)) ??
      NONE;
    if (list !== this.#list) return;
    // Whoever draws the tiles needs the one in the viewer's language.
    await index
      .readLanguages([...this.#titlesOfFoundIds(), ...sameNames].flat())
      .catch(ignoreExpectedFailure);
    if (list === this.#list) this.#sameNames = sameNames;
  }

  *#titlesOfFoundIds() {
    for (const [tmdbId, found] of this.#found.byId) {
      const entries = [...this.#list.ids.with(tmdbId), ...found];
      if (entries.length > 1)
        for (const title of divideTitles(entries))
          if (title.length > 1 && title.some((entry) => found.includes(entry))) yield title;
    }
  }
}

const areSame = <Title>(a: readonly (readonly Title[])[], b: readonly (readonly Title[])[]) =>
  a.length === b.length &&
  a.every((title, i) => title.length === b[i]!.length && title.every((entry, j) => entry === b[i]![j]));

function unite<Title extends CatalogueTitle>(
  groups: Groups<Title>,
  titles: readonly (readonly Title[])[],
): Groups<Title> {
  if (titles.length === 0) return groups;
  const united = new Map(groups);
  for (const title of titles) {
    const entries = [...new Set(title.flatMap((entry) => united.get(entry.id) ?? [entry]))];
    for (const { id } of entries) united.set(id, entries);
  }
  return united;
}
