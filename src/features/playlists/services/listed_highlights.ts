import type * as Api from '#api/index.ts';
import { wholeNumberOf, yearOf } from '#core/read_values.ts';
import { categoryIdsOf } from '#provider/catalogue/item_categories.ts';
import type { Category, Film, Series } from '#provider/catalogue/records.ts';
import { splitCategoryIds } from '#text/category_merging.ts';
import { isAdultCategory } from '#text/genre_words.ts';

type Title = Film | Series;
/** The films or the series that the viewer sees, and their categories. */
export interface ListedTitles {
  readonly titles: readonly Title[];
  readonly categories: readonly Category[];
}

interface Chosen {
  /** None of these categories. */
  readonly adultIds: ReadonlySet<string>;
  /** What the backend is told anyway. */
  readonly told: readonly Api.PortalTitle[];
  readonly most: number;
}

/** The newest and the best rated titles of each category in turn, without those for adults. */
export function listedHighlights(lists: readonly ListedTitles[], { adultIds, told, most }: Chosen) {
  const chosen = new Set<unknown>(told.map(({ type, streamId }) => `${type} ${streamId}`));
  const isChosen = (title: Title) =>
    chosen.has(title) || title.versions.some(({ id }) => chosen.has(`${title.kind} ${id}`));
  const found: Api.PortalTitle[] = [];
  for (const { category, title } of inTurn(lists.flatMap((list) => shelvesOf(list, adultIds)))) {
    if (found.length >= most) break;
    if (isChosen(title)) continue;
    chosen.add(title);
    found.push(describe(title, category));
  }
  return found;
}

interface Shelf {
  readonly category: Category;
  readonly titles: readonly Title[];
}

/** The first title of each shelf, then the second of each, and so on. */
function* inTurn(shelves: readonly Shelf[]) {
  const longest = Math.max(0, ...shelves.map(({ titles }) => titles.length));
  for (let place = 0; place < longest; place++)
    for (const { category, titles } of shelves) {
      const title = titles[place];
      if (title) yield { category, title };
    }
}

/** Two for each category: its newest titles and its best rated ones. */
function shelvesOf({ titles, categories }: ListedTitles, adultIds: ReadonlySet<string>): Shelf[] {
  const named = categories.flatMap(({ id, name }) =>
    splitCategoryIds(id).map((each) => ({ id: each, name })),
  );
  const forAdults = new Set([
    ...adultIds,
    ...named.filter(({ name }) => isAdultCategory(name)).map(({ id }) => id),
  ]);
  const inCategory = new Map(named.map(({ id }): [string, Title[]] => [id, []]));
  for (const title of titles) {
    const ids = categoryIdsOf(title);
    const isAdult = (title.kind === 'movie' && title.isAdult) || ids.some((id) => forAdults.has(id));
    if (!isAdult) for (const id of ids) inCategory.get(id)?.push(title);
  }
  return named.flatMap((category) => {
    const listed = inCategory.get(category.id)!;
    const orders = [
      listed.toSorted((one, other) => addedOf(other) - addedOf(one)),
      listed.toSorted((one, other) => (other.rating ?? 0) - (one.rating ?? 0)),
    ];
    return orders.map((order) => ({ category, titles: order }));
  });
}

const addedOf = ({ addedAt }: Title) => wholeNumberOf(addedAt) ?? 0;

const describe = (title: Title, category: Category): Api.PortalTitle => ({
  type: title.kind,
  streamId: String(title.id),
  name: title.rawName ?? title.name,
  category: category.name,
  categoryId: category.id,
  imageUrl: title.posterUrl,
  rating: title.rating,
  added: wholeNumberOf(title.addedAt),
  ...(title.kind === 'series' && { year: yearOf(title.releaseDate), overview: title.plot }),
});
