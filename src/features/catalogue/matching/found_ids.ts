import { addTo } from '#core/add_to.ts';
import type { SlicedWork } from '#core/time_slices.ts';
import type { TitleKind } from '#core/titles.ts';
import type { IdentifiedTitle, TitleIdentities } from '#features/metadata';
import { titleLookupKey } from '#text/title_keys.ts';
import { type CatalogueTitle, nameOfTitle } from '../stores/title_index.ts';
import { knownTitle } from './known_title.ts';
import { releaseYearOf, type TitleLookups } from './title_match.ts';

export interface FoundIdsParts<Title> {
  readonly kind: TitleKind;
  readonly playlistId: () => string | null;
  readonly identities: Pick<TitleIdentities, 'find' | 'of' | 'revision'>;
  readonly lookups: Pick<TitleLookups<Title>, 'byTitleKey'>;
}

const TITLES_IN_A_STEP = 20;
const NONE: readonly never[] = [];

/** The TMDB ids that have been found for entries whose list names none. */
export class FoundIds<Title extends CatalogueTitle> {
  #revision: number | null = null;
  #byId: ReadonlyMap<number, readonly Title[]> = new Map();
  /** Finding them by name takes a hundred times as long as remembering them. */
  #entries = new WeakMap<IdentifiedTitle, readonly Title[]>();

  constructor(private readonly parts: FoundIdsParts<Title>) {}

  /** The entries of each id that was sure at the last `read`, which makes another map. */
  get byId() {
    return this.#byId;
  }

  /** Whether something has been found, or corrected, since the last `read`. */
  get isOutdated() {
    return this.parts.identities.revision !== this.#revision;
  }

  /** How many titles `read` would have to look for. */
  get newCount() {
    let count = 0;
    for (const title of this.#identified()) if (!this.#entries.has(title)) count++;
    return count;
  }

  /** Finds the entries by their names, so the list has to be indexed. */
  *read(): SlicedWork<void> {
    const { revision } = this.parts.identities;
    const byId = new Map<number, Title[]>();
    let steps = 0;
    for (const title of [...this.#identified()]) {
      if (++steps % TITLES_IN_A_STEP === 0) yield;
      // A guess gives an entry its name and poster. But nobody could correct it if the entry disappeared.
      if (title.source !== 'guess')
        for (const entry of this.#entriesOf(title)) addTo(byId, title.tmdbId, entry);
    }
    this.#revision = revision;
    this.#byId = byId;
  }

  /** Call it when the list has changed. */
  forgetEntries() {
    this.#entries = new WeakMap();
    this.#revision = null;
  }

  /** Call it when the list belongs to another playlist. */
  reset() {
    this.forgetEntries();
    this.#byId = new Map();
  }

  /** What is known now of that entry. */
  of(entry: CatalogueTitle) {
    const { identities, playlistId } = this.parts;
    return identities.find(knownTitle(entry, playlistId() ?? ''));
  }

  #identified() {
    const { identities, kind, playlistId } = this.parts;
    return identities.of(playlistId() ?? '', kind);
  }

  #entriesOf(title: IdentifiedTitle) {
    const { listedName, year } = title;
    const known = this.#entries.get(title);
    if (known) return known;
    const found = this.parts.lookups
      .byTitleKey(titleLookupKey(listedName))
      .filter(
        (entry) =>
          !entry.tmdbId && nameOfTitle(entry) === listedName && releaseYearOf(entry, listedName) === year,
      );
    const entries = found.length > 0 ? found : NONE;
    this.#entries.set(title, entries);
    return entries;
  }
}
