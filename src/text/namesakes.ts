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
  const known = new Set<string>();
  const shared = new Map<string, { years: Set<number | null>; countries: Set<string | null> }>();
  for (const { name } of titles) {
    if (known.has(name)) shared.set(name, { years: new Set(), countries: new Set() });
    known.add(name);
  }
  if (shared.size === 0) return titles;
  const origins = titles.map((title) => {
    const namesakes = shared.get(title.name);
    if (!namesakes) return null;
    const origin = originOf(title);
    namesakes.years.add(origin.year);
    namesakes.countries.add(origin.country);
    return origin;
  });
  return titles.map((title, at) => {
    const origin = origins[at];
    if (!origin) return title;
    const { years, countries } = shared.get(title.name)!;
    const mark = (countries.size > 1 && origin.country) || (years.size > 1 && origin.year);
    return mark ? { ...title, name: withOwnMark(title.name, mark) } : title;
  });
}
