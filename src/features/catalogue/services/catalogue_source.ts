import type { CatalogKind } from '#core/storage/catalogue_keys.ts';
import type { Adopt } from '#core/workers/work.ts';
import type { FilePath } from '#platform/contract.ts';
import type { CatalogueItems, Category } from '#sources/catalogue/records.ts';

export interface CatalogFetch<Item> {
  items: readonly Item[];
  /** Where a worker has stored them already. */
  stagedFile: FilePath | null;
}

export interface ItemsQuestion<Item> {
  /** Of the file that will hold them; null when there is no playlist to keep it for. */
  key: string | null;
  isBackground: boolean;
  /** What the provider shows now: pages of opened categories can join it while the answer is under way. */
  held(): readonly Item[];
  /** For long lists, item by item as they come from their worker. */
  adopt: Adopt;
  /** False when nobody wants the answer any more. */
  isWanted(): boolean;
}

/** Nothing new is to be had just now: what is held stays, and that is no failure. */
export const KEEP_HELD = 'keepHeld';

/** One way to a playlist. Null means that it leads nowhere for this playlist, and the next one is asked. */
export interface CatalogueSource {
  fetchItems<Kind extends CatalogKind>(
    kind: Kind,
    question: ItemsQuestion<CatalogueItems[Kind]>,
  ): Promise<CatalogFetch<CatalogueItems[Kind]> | typeof KEEP_HELD | null>;
  fetchCategories(kind: CatalogKind): Promise<readonly Category[] | null>;
  /** The whole list in a light form, where the device can ask for it itself. */
  fetchSearchPool?<Kind extends 'movies' | 'series'>(
    kind: Kind,
  ): Promise<readonly CatalogueItems[Kind][] | null>;
}

/** Asks one source after another; the last one is the backend, which answers or fails. */
export class CatalogueSources implements CatalogueSource {
  constructor(private readonly sources: readonly CatalogueSource[]) {}

  fetchItems<Kind extends CatalogKind>(kind: Kind, question: ItemsQuestion<CatalogueItems[Kind]>) {
    return this.#first(async (source) =>
      // Another playlist makes its sources give up: the next one must not be asked in its place.
      question.isWanted() ? source.fetchItems(kind, question) : KEEP_HELD,
    );
  }

  fetchCategories(kind: CatalogKind) {
    return this.#first((source) => source.fetchCategories(kind));
  }

  async fetchSearchPool<Kind extends 'movies' | 'series'>(kind: Kind) {
    return this.#first(async (source) => (await source.fetchSearchPool?.(kind)) ?? null);
  }

  async #first<Answer>(ask: (source: CatalogueSource) => Promise<Answer | null>) {
    for (const source of this.sources) {
      const answer = await ask(source);
      if (answer !== null) return answer;
    }
    return null;
  }
}
