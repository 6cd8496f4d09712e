/*
 * Builds a hub out of a survey of the playlist, for lists of which film data knows little or
 * nothing, and can join it to a hub made from film data. buildListHub fills the hero first, then
 * the rows from top to bottom, and all of them draw on one shared set of title keys, so the order
 * of these steps decides where a title ends up. The category rows come after that and each begins
 * with an empty set. completeHub keeps everything film data has found and appends just what is
 * missing.
 */
import type { TitleKind } from '#core/titles.ts';
import { type CatalogueTitle, normalisedRating, ROW_LENGTH } from '#features/catalogue';
import type { Category } from '#provider/catalogue/records.ts';
import { labelCategoryRows } from '#text/category_labels.ts';
import {
  categoryFamilyOf,
  categoryLanguage,
  dominantCategoryPrefix,
  saysOnlyNew,
} from '#text/category_names.ts';
import { languageRank, UNKNOWN_LANGUAGE } from '#text/language_rank.ts';
import { platformOfCategoryName } from '#text/platforms.ts';
import { favouritesRow, type HubInput, platformsRow, resumeRow } from './build_hub.ts';
import {
  type CatalogueHub,
  catalogueItemKey,
  type EntryRow,
  type HubEntry,
  type HubProgress,
  type HubRow,
} from './hub.ts';
import { type ListedCategory, type ListSurvey, titleKeyOf } from './list_survey.ts';

const HERO_LENGTH = 5;
const FEWEST_IN_ROW = 3;
const TOP_LENGTH = 10;
const FEWEST_IN_TOP = 5;
/**
 * The survey hands over up to 15, so some can be dropped as repeats and this number can still be
 * reached.
 */
const MOST_CATEGORIES = 10;

export interface ListHubInput<Progress> extends HubInput<Progress> {
  readonly list: ListSurvey;
  /** With the hidden ones, among which the others are named. */
  readonly allCategories: readonly Category[];
  /** The entry of the same title that suits the viewer's language best. */
  readonly bestCopyOf: (title: CatalogueTitle) => CatalogueTitle;
  readonly ratingScale: 5 | 10;
  readonly language: string;
}

/**
 * The hub of a playlist that film data describes hardly or not at all, made of what the list says itself. No
 * title appears twice above the rows of categories.
 */
export function buildListHub<Progress extends HubProgress>(
  kind: TitleKind,
  input: ListHubInput<Progress>,
): CatalogueHub<Progress> {
  const { list, bestCopyOf, ratingScale, survey } = input;
  const entryOf = (title: CatalogueTitle): HubEntry => {
    const entry = survey.entryOf(title);
    // A rating from film data wins. The list's own is used only where there is none, after it has
    // been brought from its scale of 5 or 10 to the common one.
    return { ...entry, rating: entry.rating ?? normalisedRating(title.rating, ratingScale) };
  };
  const shown = new Set<string>();
  // Marks each title it takes as shown, so calls depend on the ones before. The key belongs to the
  // title and not to the entry, so two copies of one film use up one place.
  const take = (titles: readonly CatalogueTitle[], most: number) => {
    const taken: HubEntry[] = [];
    for (const title of titles) {
      if (taken.length === most) break;
      const key = titleKeyOf(title);
      if (shown.has(key)) continue;
      shown.add(key);
      taken.push(entryOf(bestCopyOf(title)));
    }
    return taken;
  };
  // Titles taken for a row that turns out too short stay marked as shown, and later rows do not
  // get them until the set is cleared.
  const rowOf = (id: EntryRow['id'], titles: readonly CatalogueTitle[], most: number): EntryRow | null => {
    const entries = take(titles, most);
    return entries.length < FEWEST_IN_ROW ? null : { id, kind: 'posters', entries };
  };

  const hero = take(list.newest, HERO_LENGTH);
  // A short list has to last for all rows.
  const rowLength = Math.min(ROW_LENGTH, Math.ceil(list.count / 4));
  // With 18 titles a row gets at most ceil(18 / 4) = 5. The hero has taken the newest five by now,
  // so this row goes on with the sixth.
  const newest = rowOf(list.hasDates ? 'listAdded' : 'listNewest', list.newest, rowLength);
  const best = take(list.bestRated, Math.min(TOP_LENGTH, rowLength));
  const inUhd = rowOf('listUhd', list.inUhd, rowLength);
  const ofCategories = categoryRows(input, inUhd !== null)
    .map(({ category, label, count, newest }): EntryRow => {
      // Category rows may repeat titles from above and from each other. This must not run before
      // the rows above are complete, or they would repeat titles too.
      shown.clear();
      const platform = platformOfCategoryName(category.name);
      const facts = { category: { ids: category.id, label, platform }, total: count };
      return { id: 'listCategory', kind: 'posters', entries: take(newest, ROW_LENGTH), ...facts };
    })
    .filter(({ entries }) => entries.length >= FEWEST_IN_ROW);
  // Without this, a list of five titles would leave nothing for listAll, because the hero has
  // already taken all five.
  shown.clear();
  const all = ofCategories.length > 0 ? [] : take(list.newest, ROW_LENGTH);
  const rows: (HubRow<Progress> | null)[] = [
    resumeRow(input.progress),
    newest,
    best.length < FEWEST_IN_TOP ? null : { id: 'listRated', kind: 'top10', entries: best },
    favouritesRow(input),
    inUhd,
    platformsRow(input, kind),
    ...ofCategories,
    all.length > 0 ? { id: 'listAll', kind: 'posters', entries: all } : null,
  ];
  return {
    kind,
    hero,
    isAwaitingHero: false,
    rows: rows.filter((row) => row !== null),
    byPlatform: survey.byPlatform,
    genreNames: input.genreNames,
  };
}

/** Adds what the list says of its titles to the little that film data knows of them. */
export function completeHub<Progress>(
  known: CatalogueHub<Progress>,
  listed: CatalogueHub<Progress>,
): CatalogueHub<Progress> {
  const shown = new Set(known.hero.map(({ entry }) => catalogueItemKey(entry)));
  // Titles of the list fill the places that film data leaves open: with two known ones, three more
  // are added.
  const others = listed.hero.filter(({ entry }) => !shown.has(catalogueItemKey(entry)));
  // Only the ids of the known rows go in. The category rows of the list share one id, and adding
  // it on the way would let just the first of them through.
  const ids = new Set<string>(known.rows.map(({ id }) => id));
  // Both are the newest titles.
  if (ids.has('recent') || ids.has('newEpisodes')) ids.add('listAdded').add('listNewest');
  return {
    ...known,
    hero: [...known.hero, ...others].slice(0, HERO_LENGTH),
    rows: [...known.rows, ...listed.rows.filter(({ id }) => !ids.has(id))],
  };
}

/** The largest categories. Those in a language that the viewer does not read come last. */
function categoryRows({ list, allCategories, language }: ListHubInput<unknown>, hasUhdRow: boolean) {
  const prefix = dominantCategoryPrefix(allCategories);
  const labelOf = labelCategoryRows(allCategories, language);
  // The name is left empty so that only the language of the category counts. One without a
  // recognisable language is not treated as foreign.
  const rankOf = ({ category }: ListedCategory) =>
    languageRank({ name: '', categoryLanguage: categoryLanguage(category) }, language);
  const isForeign = (listed: ListedCategory) => rankOf(listed) > UNKNOWN_LANGUAGE;
  // The rows above have these titles.
  const isRepeated = ({ category: { name } }: ListedCategory) =>
    saysOnlyNew(name) || (hasUhdRow && categoryFamilyOf(name, prefix) === 'quality');
  return list.categories
    .filter((category) => category.count >= FEWEST_IN_ROW && !isRepeated(category))
    .sort((a, b) => Number(isForeign(a)) - Number(isForeign(b)) || b.count - a.count)
    .slice(0, MOST_CATEGORIES)
    .map((listed) => ({ ...listed, label: labelOf(listed.category) }));
}
