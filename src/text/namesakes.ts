import { FirstRows } from './first_rows.ts';
import { withOwnMark } from './title_names.ts';

interface Origin {
  readonly year: number | null;
  readonly country: string | null;
}

/**
 * What tells the titles apart that are called alike: by their place in the list the country, or else the
 * year, in which they differ.
 */
export function ownMarks(
  count: number,
  nameOf: (place: number) => string,
  originOf: (place: number) => Origin,
): ReadonlyMap<number, string | number> {
  const firstPlaces = new FirstRows(nameOf);
  const namesakes = new Map<number, number[]>();
  for (let place = 0; place < count; place++) {
    const first = firstPlaces.claim(nameOf(place), place);
    if (first !== place && !namesakes.get(first)?.push(place)) namesakes.set(first, [first, place]);
  }
  const marks = new Map<number, string | number>();
  for (const places of namesakes.values()) {
    const origins = places.map(originOf);
    const years = new Set(origins.map(({ year }) => year));
    const countries = new Set(origins.map(({ country }) => country));
    for (const [at, { year, country }] of origins.entries()) {
      const mark = (countries.size > 1 && country) || (years.size > 1 && year);
      if (mark) marks.set(places[at]!, mark);
    }
  }
  return marks;
}

/** Adds the country, or else the year, to the names of titles that are called alike but differ in it. */
export function tellNamesakesApart<Title extends { readonly name: string }>(
  titles: readonly Title[],
  originOf: (title: Title) => Origin,
): Title[] {
  const marks = ownMarks(
    titles.length,
    (place) => titles[place]!.name,
    (place) => originOf(titles[place]!),
  );
  return titles.map((title, place) => {
    const mark = marks.get(place);
    return mark === undefined ? title : { ...title, name: withOwnMark(title.name, mark) };
  });
}
