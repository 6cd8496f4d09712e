import type { CatalogKind } from '../../core/storage/catalogue_keys.ts';
import type { Row } from '../../text/row_values.ts';
import { buildLiveChannels } from './group_channels.ts';
import { groupVodStreams } from './group_films.ts';
import { groupSeriesList } from './group_series.ts';
import { lightMovieList, lightSeriesList } from './light_lists.ts';
import type { CatalogueItems } from './records.ts';

const GROUPINGS: {
  [Kind in CatalogKind]: Record<'full' | 'light', (rows: readonly Row[]) => CatalogueItems[Kind][]>;
} = {
  movies: { full: groupVodStreams, light: lightMovieList },
  series: { full: groupSeriesList, light: lightSeriesList },
  channels: { full: buildLiveChannels, light: buildLiveChannels },
};

export interface GroupingOptions {
  /** What low memory allows. Channels are never cut: a missing one could not be found. */
  limit?: number | null;
  /** As search pools need them. */
  isLight?: boolean;
}

/** The items of one kind, in the order of their first rows. */
export function groupRows<Kind extends CatalogKind>(
  kind: Kind,
  rows: readonly Row[],
  { limit = null, isLight = false }: GroupingOptions = {},
): CatalogueItems[Kind][] {
  const items = GROUPINGS[kind][isLight ? 'light' : 'full'](rows);
  return limit === null || kind === 'channels' ? items : items.slice(0, limit);
}
