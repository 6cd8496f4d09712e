import { isObject, type Row } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { joinChannels, readChannelRow } from './group_channels.ts';
import { FilmGrouping } from './group_films.ts';
import { joinSeries, readSeriesRow } from './group_series.ts';
import { lightFilm, lightSeries } from './light_lists.ts';
import type { CatalogueItems } from './records.ts';

interface Grouping<Item> {
  add(row: Row): void;
  items(): Iterable<Item>;
}

const GROUPINGS: {
  [Kind in CatalogueKind]: {
    start(): Grouping<CatalogueItems[Kind]>;
    toLight(item: CatalogueItems[Kind]): CatalogueItems[Kind];
  };
} = {
  movie: { start: () => new FilmGrouping(), toLight: lightFilm },
  series: { start: () => groupingOf(readSeriesRow, joinSeries), toLight: lightSeries },
  channel: { start: () => groupingOf(readChannelRow, joinChannels), toLight: (channel) => channel },
};

export interface GroupingOptions {
  /** The most items to keep on a low-memory device. Channels are never limited. */
  limit?: number | null;
  /** Omits the details that search pools do not need. */
  isLight?: boolean;
}

/** Groups rows that arrive in batches, without keeping the rows themselves. */
export class RowGrouping<Kind extends CatalogueKind> {
  readonly #grouping: Grouping<CatalogueItems[Kind]>;

  constructor(
    private readonly kind: Kind,
    private readonly options: GroupingOptions = {},
  ) {
    this.#grouping = GROUPINGS[kind].start();
  }

  /** Rows that are not objects are skipped, so that one broken row never costs the whole list. */
  add(rows: readonly unknown[]) {
    for (const row of rows) if (isObject(row)) this.#grouping.add(row);
  }

  /** In the order of their first rows. */
  *items(): Generator<CatalogueItems[Kind], void> {
    const { toLight } = GROUPINGS[this.kind];
    const { limit = null, isLight = false } = this.options;
    let left = limit === null || this.kind === 'channel' ? Number.POSITIVE_INFINITY : limit;
    for (const item of this.#grouping.items()) {
      if (left-- <= 0) return;
      yield isLight ? toLight(item) : item;
    }
  }
}

export function groupRows<Kind extends CatalogueKind>(
  kind: Kind,
  rows: readonly unknown[],
  options?: GroupingOptions,
): CatalogueItems[Kind][] {
  const rowGrouping = new RowGrouping(kind, options);
  rowGrouping.add(rows);
  return [...rowGrouping.items()];
}

/** Builds a grouping that reads each row into a part (null skips the row) and joins the parts at the end. */
function groupingOf<Item, Part>(
  read: (row: Row) => Part | null,
  join: (parts: readonly Part[]) => Item[],
): Grouping<Item> {
  const parts: Part[] = [];
  return {
    add(row) {
      const part = read(row);
      if (part !== null) parts.push(part);
    },
    items: () => join(parts),
  };
}
