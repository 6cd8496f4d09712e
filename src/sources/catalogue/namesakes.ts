import { withYear } from '#text/title_names.ts';

/** Adds the year to the names of titles that are called alike but come from different years. */
export function tellNamesakesApart<Title extends { readonly name: string }>(
  titles: Title[],
  yearOf: (title: Title) => number | null,
): Title[] {
  const known = new Set<string>();
  const shared = new Map<string, Set<number | null>>();
  for (const { name } of titles) {
    if (known.has(name)) shared.set(name, new Set());
    known.add(name);
  }
  if (shared.size === 0) return titles;
  const years = titles.map((title) => {
    const namesakes = shared.get(title.name);
    const year = namesakes ? yearOf(title) : null;
    namesakes?.add(year);
    return year;
  });
  return titles.map((title, at) => {
    const year = years[at]!;
    return year !== null && shared.get(title.name)!.size > 1
      ? { ...title, name: withYear(title.name, year) }
      : title;
  });
}
