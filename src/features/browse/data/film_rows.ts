import type { Film } from '#provider/catalogue/records.ts';
import { TitleRows } from './title_rows.ts';

const GOOD_RATING = 3;
const MANY_VERSIONS = 3;

export const isInUhd = ({ versions }: Film) => /4K|UHD/i.test(versions[0]?.quality ?? '');

export class FilmRows extends TitleRows<Film> {
  readonly #mixed = mixedBy(Math.floor(Math.random() * 2 ** 31));

  override recent() {
    return this.row('recent', [], () => this.highest(({ addedAt }) => addedAt || null));
  }

  override inCategories(ids: string) {
    return this.row(`in ${ids}`, [], () =>
      this.first((film) => !this.titles.isForAdults(film), this.titles.tiles(ids)),
    );
  }

  override countIn(ids: string) {
    return this.titles.tiles(ids).length;
  }

  in4K() {
    return this.row('4K', [], () => this.first((film) => isInUhd(film) && this.titles.mayLead(film)));
  }

  inManyQualities() {
    return this.row('qualities', [], () =>
      this.first(
        (film) =>
          film.versions.length >= MANY_VERSIONS &&
          film.versions.filter(({ isBackup }) => !isBackup).length >= MANY_VERSIONS &&
          this.titles.mayLead(film),
      ),
    );
  }

  hiddenGems() {
    return this.row('gems', [], () => {
      const known = new Set(this.bestRated());
      return this.highest(
        ({ rating, id }) => ((rating ?? 0) >= GOOD_RATING ? this.#mixed(id) : null),
        (film) => !known.has(film) && this.titles.mayLead(film),
      );
    });
  }
}

/** A pseudo-random score that shuffles titles but keeps their order across refreshes. */
const mixedBy = (seed: number) => (id: number) => {
  const mixed = Math.imul(id ^ seed, 0x9e3779b1);
  return Math.imul(mixed ^ (mixed >>> 15), 0x85ebca6b) >>> 0;
};
