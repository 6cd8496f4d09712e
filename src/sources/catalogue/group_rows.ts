import type { CatalogKind } from '../../core/storage/catalogue_keys.ts';
import type { Row } from '../../text/row_values.ts';
import { joinChannels, readChannelRow } from './group_channels.ts';
import { joinFilms, readFilmRow } from './group_films.ts';
import { joinSeries, readSeriesRow } from './group_series.ts';
import { lightMovie, lightSeries } from './light_lists.ts';
import type { CatalogueItems } from './records.ts';
import { isObject } from './row_facts.ts';

/** Films and series are read as items of one version, channels as streams. */
interface Grouping<Item, Part> {
  /** Null for what is no such item. */
  read(row: Row): Part | null;
  join(parts: readonly Part[]): Item[];
  toLight(item: Item): Item;
}
const grouping = <Item, Part>(parts: Grouping<Item, Part>) => parts as Grouping<Item, unknown>;

const GROUPINGS: { [Kind in CatalogKind]: Grouping<CatalogueItems[Kind], unknown> } = {
  movies: grouping({ read: readFilmRow, join: joinFilms, toLight: lightMovie }),
  series: grouping({ read: readSeriesRow, join: joinSeries, toLight: lightSeries }),
  channels: grouping({ read: readChannelRow, join: joinChannels, toLight: (channel) => channel }),
};

export interface GroupingOptions {
  /** What low memory allows. Channels are never cut: a missing one could not be found. */
  limit?: number | null;
  /** As search pools need them. */
  isLight?: boolean;
}

/** Makes items of rows that come piece by piece; nothing of the rows themselves is kept. */
export class RowGrouping<Kind extends CatalogKind> {
  readonly #parts: unknown[] = [];

  constructor(
    private readonly kind: Kind,
    private readonly options: GroupingOptions = {},
  ) {}

  /** What is no object is left out: one broken row never costs the whole list. */
  add(rows: readonly unknown[]) {
    const { read } = GROUPINGS[this.kind];
    for (const row of rows) {
      const part = isObject(row) ? read(row) : null;
      if (part !== null) this.#parts.push(part);
    }
  }

  /** In the order of their first rows. */
  items(): CatalogueItems[Kind][] {
    const { join, toLight } = GROUPINGS[this.kind];
    const { limit = null, isLight = false } = this.options;
    const all = join(this.#parts);
    const items = limit === null || this.kind === 'channels' ? all : all.slice(0, limit);
    return isLight ? items.map(toLight) : items;
  }
}

export function groupRows<Kind extends CatalogKind>(
  kind: Kind,
  rows: readonly unknown[],
  options?: GroupingOptions,
): CatalogueItems[Kind][] {
  const rowGrouping = new RowGrouping(kind, options);
  rowGrouping.add(rows);
  return rowGrouping.items();
}
