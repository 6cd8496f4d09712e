import type { SeriesStore } from '#features/catalogue';
import type { Series } from '#provider/catalogue/records.ts';
import { TitleRows } from './title_rows.ts';

const GOOD_RATING = 3;
const LONG_EPISODE_MINUTES = 50;

export class SeriesRows extends TitleRows<Series> {
  constructor(private readonly series: SeriesStore) {
    super(series);
  }

  override recent() {
    return this.row('recent', [], () => this.highest(({ addedAt }) => addedAt || null));
  }

  /** A series counts in the first of its categories that is shown. */
  override inCategories(ids: string) {
    return this.row(`in ${ids}`, [], () => {
      const wanted = new Set(ids.split(','));
      return this.first(
        (series) => wanted.has(this.series.categoryOf(series) ?? '') && !this.titles.isForAdults(series),
        this.titles.tiles(ids),
      );
    });
  }

  protected override countIn(ids: string) {
    return this.inCategories(ids).length;
  }

  wellRated() {
    return this.row('rated', [], () =>
      this.highest(({ rating }) => ((rating ?? 0) >= GOOD_RATING ? rating : null)),
    );
  }

  withLongEpisodes() {
    return this.row('long', [], () =>
      this.highest(({ episodeRunTime, rating }) =>
        /^\s*\d+\s*$/.test(episodeRunTime ?? '') && Number(episodeRunTime) >= LONG_EPISODE_MINUTES
          ? (rating ?? 0)
          : null,
      ),
    );
  }
}
