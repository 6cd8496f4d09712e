import { ADULT_FILMS, filmCategories, seriesCategories } from './categories.ts';
import { ADULT_CHANNELS, liveCategories } from './live.ts';

/** Of four neighbours, the first two exchange their numbers. Applied again, it gives the former number. */
export const exchanged = (number: number) => (number % 4 < 2 ? number ^ 1 : number);

const categoryIds = new Map(
  [
    liveCategories(undefined).filter(({ id }) => id !== ADULT_CHANNELS),
    filmCategories.filter(({ id }) => id < ADULT_FILMS),
    seriesCategories,
  ].flatMap((categories) =>
    categories.map(({ id }, at) => [id, categories[exchanged(at)]?.id ?? id] as const),
  ),
);

/** The same for categories. Those for adults keep theirs. */
export const exchangedCategory = (id: number) => categoryIds.get(id) ?? id;
