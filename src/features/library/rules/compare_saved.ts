import { addTo } from '#core/add_to.ts';
import { type CatalogueTitle, nameOfTitle } from '#features/catalogue';
import { rememberWords } from '#text/remembered_words.ts';
import { areOneTitle, type ComparableTitle, groupTitles, isStillTitle } from '#text/same_title.ts';

/** A film or a series as the playlist has it, or as something was saved of it. */
export interface SavedTitle extends ComparableTitle {
  readonly tmdbId?: number | null | undefined;
  /** Its numbers in the playlist, one for each version. Whatever belongs to another playlist has none. */
  readonly ids: readonly number[];
  readonly isElsewhere?: boolean;
}

/** Every id under which the playlist has the title, its own first. */
export const versionIdsOf = (title: CatalogueTitle) => [title.id, ...title.versions.map(({ id }) => id)];

export const listedTitle = (title: CatalogueTitle): SavedTitle => ({
  kind: title.kind,
  name: nameOfTitle(title),
  rawName: title.rawName,
  rawNames: title.rawNames,
  releaseDate: title.kind === 'series' ? title.releaseDate : null,
  tmdbId: title.tmdbId,
  ids: versionIdsOf(title),
});

/** Whether both are one film or series, in whichever versions. */
export function isSameTitle(a: SavedTitle, b: SavedTitle) {
  const haveIds = Boolean(a.tmdbId && b.tmdbId);
  if ((a.kind === 'movie') !== (b.kind === 'movie') || (haveIds && a.tmdbId !== b.tmdbId)) return false;
  if (!haveIds && (a.isElsewhere || b.isElsewhere)) return false;
  if (a.name === '' && b.name === '') return haveIds || shareId(a, b);
  // The year of a series is not the same everywhere.
  if (a.name === b.name) return a.kind !== 'movie' || isStillTitle(a, b);
  if (shareId(a, b)) return isStillTitle(a, b);
  return (haveIds || startOf(a) === startOf(b)) && areOneTitle(a, b);
}

/**
 * The first letters of a title. What is saved begins with them, and reading a thousand names only to find that they
 * differ takes 30 ms.
 */
const startOf = ({ name }: SavedTitle) => startOfName(name);
const startOfName = rememberWords((name: string) =>
  name
    .normalize('NFD')
    .replace(/[^\p{L}\p{N}]+/gu, '')
    .slice(0, 8)
    .toLowerCase(),
);

const shareId = (a: SavedTitle, b: SavedTitle) => a.ids.some((id) => b.ids.includes(id));

/** Groups what was saved by the film or series that it is about. All stay in the given order. */
export function groupByTitle<Saved>(
  records: readonly Saved[],
  titleOf: (record: Saved) => SavedTitle,
): readonly (readonly Saved[])[] {
  /** Most records share their name with others, so few names have to be read. */
  const titles = new Map<string, SavedTitle & { readonly ids: number[] }>();
  const withId = new Map<string, SavedTitle[]>();
  const titleOfEach = records.map((record, at) => {
    const title = titleOf(record);
    const { tmdbId, name, isElsewhere = false } = title;
    const kind = title.kind === 'movie' ? 'film' : 'series';
    const isKnown = tmdbId || (name !== '' && !isElsewhere);
    // Films of one name are told apart by their year, but providers correct the dates of their series.
    const year = kind === 'film' ? (title.year ?? '') : '';
    const key = isKnown ? `${kind} ${tmdbId ?? ''} ${year} ${isElsewhere} ${name}` : `${at}`;
    const known = titles.get(key) ?? { ...title, ids: [] };
    titles.set(key, known);
    for (const id of title.ids)
      if (!known.ids.includes(id)) {
        known.ids.push(id);
        addTo(withId, `${kind} ${id}`, known);
      }
    return known;
  });
  const sameIds = [...withId.values()].flatMap(([first, ...others]) =>
    others.filter((other) => isStillTitle(first!, other)).map((other) => [first!, other]),
  );
  const byStart = new Map<string, SavedTitle[]>();
  for (const title of titles.values()) addTo(byStart, startOf(title), title);
  const called = [...byStart.values()].filter(({ length }) => length > 1).flat();
  const groups = groupTitles<SavedTitle>([...titles.values()], sameIds, called);
  const groupOf = new Map(groups.flatMap((group) => group.map((title) => [title, group] as const)));
  const found = new Map<unknown, Saved[]>();
  for (const [at, record] of records.entries()) addTo(found, groupOf.get(titleOfEach[at]!), record);
  return [...found.values()];
}
