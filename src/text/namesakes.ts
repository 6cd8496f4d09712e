import { withOwnMark } from './title_names.ts';

interface Origin {
  readonly year: number | null;
  readonly country: string | null;
}

/** Adds the country, or else the year, to the names of titles that are called alike but differ in it. */
export function tellNamesakesApart<Title extends { readonly name: string }>(
  titles: Title[],
  originOf: (title: Title) => Origin,
): Title[] {
  const firstPlaces = new Map<string, number>();
  const namesakes = new Map<string, number[]>();
  for (const [place, { name }] of titles.entries()) {
    const first = firstPlaces.get(name);
    if (first === undefined) firstPlaces.set(name, place);
    else if (!namesakes.get(name)?.push(place)) namesakes.set(name, [first, place]);
  }
  const named = [...titles];
  for (const places of namesakes.values()) {
    const origins = places.map((place) => originOf(titles[place]!));
    const years = new Set(origins.map(({ year }) => year));
    const countries = new Set(origins.map(({ country }) => country));
    for (const [at, { year, country }] of origins.entries()) {
      const title = titles[places[at]!]!;
      const mark = (countries.size > 1 && country) || (years.size > 1 && year);
      if (mark) named[places[at]!] = { ...title, name: withOwnMark(title.name, mark) };
    }
  }
  return named;
}
