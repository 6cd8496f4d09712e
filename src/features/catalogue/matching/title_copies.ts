import type { TitleKind } from '#core/titles.ts';
import type { IdentifiedTitle, TitleIdentities } from '#features/metadata';
import { titleLookupKey } from '#text/title_keys.ts';
import { bestTitlesFirst, type CatalogueTitle, nameOfTitle } from '../stores/title_index.ts';
import { isOneTitle, oneOfEachTitle } from './one_title.ts';
import { isTmdbId, releaseYearOf, type TitleLookups } from './title_match.ts';

interface TitleCopiesParts<Title> {
  readonly kind: TitleKind;
  readonly lookups: Pick<TitleLookups<Title>, 'byTmdbId' | 'byTitleKey'>;
  /** The lowest rank suits the viewer's language best. */
  readonly rankOf: (entry: Title) => number;
  readonly identities: Pick<TitleIdentities, 'of' | 'revision'>;
  readonly playlistId: () => string | null;
}

/** The most titles in a row. */
export const ROW_LENGTH = 20;
const NONE: readonly never[] = [];

/**
 * Tells which entries of the playlist are the same film or series. Where the list names no TMDB id, the one
 * counts that has been found for the entry. Such ids arrive while the viewer looks at the titles, so they
 * wait for `update`.
 */
export class TitleCopies<Title extends CatalogueTitle> {
  #revision = 0;
  /** The revision of the ids that were read last. Null until then. */
  #readRevision: number | null = null;
  #byName = new Map<string, IdentifiedTitle[]>();
  #byTmdbId = new Map<number, IdentifiedTitle[]>();

  constructor(private readonly parts: TitleCopiesParts<Title>) {}

  /** Increases whenever more entries have become the same title. */
  get revision() {
    return this.#revision;
  }

  /**
   * Reads the ids that have been found since the last call. Returns whether more entries are the same title
   * because of them.
   */
  update() {
    // As long as nobody has asked, there is nothing to change.
    if (this.#readRevision === null || this.parts.identities.revision === this.#readRevision) return false;
    const known = this.#byTmdbId;
    this.#readIds();
    const isChanged = [...this.#byTmdbId].some(
      ([tmdbId, titles]) =>
        titles.length !== (known.get(tmdbId)?.length ?? 0) &&
        (titles.length > 1 || this.parts.lookups.byTmdbId(tmdbId).length > 0),
    );
    if (isChanged) this.#revision++;
    return isChanged;
  }

  /** Call it when the list belongs to another playlist. */
  reset() {
    this.#readRevision = null;
  }

  readonly tmdbIdOf = (entry: CatalogueTitle) => {
    if (isTmdbId(entry.tmdbId)) return entry.tmdbId;
    if (this.#readRevision === null) this.#readIds();
    if (this.#byName.size === 0) return null;
    const name = nameOfTitle(entry);
    const titles = this.#byName.get(name);
    if (!titles) return null;
    const year = releaseYearOf(entry, name);
    return titles.find((title) => title.year === year)?.tmdbId ?? null;
  };

  /** All entries with that TMDB id, the best for the viewer first. */
  withTmdbId(tmdbId: number): readonly Title[] {
    const { lookups, rankOf } = this.parts;
    if (this.#readRevision === null) this.#readIds();
    const listed = lookups.byTmdbId(tmdbId);
    const found = (this.#byTmdbId.get(tmdbId) ?? NONE).flatMap(({ listedName }) =>
      lookups
        .byTitleKey(titleLookupKey(listedName))
        .filter((entry) => !isTmdbId(entry.tmdbId) && this.tmdbIdOf(entry) === tmdbId),
    );
    return found.length === 0 ? listed : bestTitlesFirst([...new Set([...listed, ...found])], rankOf);
  }

  readonly areOne = (a: CatalogueTitle, b: CatalogueTitle) => isOneTitle(a, b, this.tmdbIdOf);

  /** All entries of a title, the best for the viewer first. Without a TMDB id that is the entry itself. */
  of(entry: Title): readonly Title[] {
    const tmdbId = this.tmdbIdOf(entry);
    if (tmdbId === null) return [entry];
    const same = this.withTmdbId(tmdbId).filter((copy) => this.areOne(copy, entry));
    return same.length > 0 ? same : [entry];
  }

  /** The titles without further copies of the same one. */
  oneOfEach(titles: Iterable<Title>, most = Number.POSITIVE_INFINITY) {
    const { rankOf } = this.parts;
    return oneOfEachTitle(titles, { entryOf: (title) => title, tmdbIdOf: this.tmdbIdOf, rankOf, most });
  }

  /** The same for titles that the list holds once each, such as a category's. It is quick also for long lists. */
  oneOfEachListed(titles: Iterable<Title>) {
    const { rankOf } = this.parts;
    const options = { entryOf: (title: Title) => title, tmdbIdOf: this.tmdbIdOf, rankOf };
    return oneOfEachTitle(titles, { ...options, areDistinct: true });
  }

  /** The first titles that fit a row, each of them once. */
  firstOf(titles: readonly Title[], isFit: (title: Title) => boolean) {
    return this.oneOfEach(filtered(titles, isFit), ROW_LENGTH);
  }

  #readIds() {
    const { identities, kind, playlistId } = this.parts;
    this.#readRevision = identities.revision;
    this.#byName = new Map();
    this.#byTmdbId = new Map();
    for (const title of identities.of(playlistId() ?? '', kind)) {
      add(this.#byName, title.listedName, title);
      add(this.#byTmdbId, title.tmdbId, title);
    }
  }
}

function* filtered<Item>(items: readonly Item[], isFit: (item: Item) => boolean) {
  for (const item of items) if (isFit(item)) yield item;
}

function add<Key>(titles: Map<Key, IdentifiedTitle[]>, key: Key, title: IdentifiedTitle) {
  const others = titles.get(key);
  if (others) others.push(title);
  else titles.set(key, [title]);
}
