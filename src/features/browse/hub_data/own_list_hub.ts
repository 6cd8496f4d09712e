import { KeptValue } from '#core/kept_value.ts';
import { TimeSlices } from '#core/time_slices.ts';
import { type CatalogueTitle, catalogueRatingScale, normalisedRating, ROW_LENGTH } from '#features/catalogue';
import { labelCategoryRows } from '#text/category_labels.ts';
import { categoryFamilyOf, dominantCategoryPrefix } from '#text/category_names.ts';
import { FOREIGN_SUBTITLES, languageRank } from '#text/language_rank.ts';
import { platformOfCategoryName } from '#text/platforms.ts';
import { isPictured } from '../data/title_rows.ts';
import {
  type CatalogueHub,
  type EntryRow,
  HERO_LENGTH,
  type HubEntry,
  type HubMaker,
  type HubProgress,
  type HubRow,
  type HubTitles,
  type MakeHub,
  type ViewerTitles,
} from './hub.ts';
import { type ListedCategory, type ListSurvey, surveyList } from './list_survey.ts';
import { favouritesRow, platformsRow, resumeRow } from './shared_rows.ts';

const FEWEST_IN_ROW = 3;
const TOP_LENGTH = 10;
const FEWEST_IN_TOP = 5;
const MOST_CATEGORIES = 10;
const NO_GENRES: ReadonlyMap<number, string> = new Map();

interface OwnListHubParts {
  readonly titles: HubTitles;
  readonly language: () => string;
}

/** Makes the hub of a list that film data describes hardly or not at all, from what the list says itself. */
export class OwnListHub implements HubMaker {
  readonly #made = new KeptValue<Promise<MakeHub>>();

  constructor(private readonly parts: OwnListHubParts) {}

  read() {
    return this.#made.get([this.parts.titles.revision], () => this.#read());
  }

  async #read(): Promise<MakeHub> {
    const { titles, language } = this.parts;
    const slices = new TimeSlices();
    const ratingScale = catalogueRatingScale(titles.items);
    await slices.rest();
    const describe = categoriesOf(titles, language());
    await slices.rest();
    const list = await surveyList({ titles, language: language(), ratingScale, slices });
    const categories = list.categories.map(describe);
    const heroes = heroesFirst(titles, list.newest, language());
    return (viewer, entryOf = list.entryOf) =>
      buildOwnListHub({
        titles,
        list,
        heroes,
        categories,
        viewer,
        entryOf(title) {
          const entry = entryOf(title);
          return { ...entry, rating: entry.rating ?? normalisedRating(title.rating, ratingScale) };
        },
      });
  }
}

interface LabelledCategory extends ListedCategory {
  readonly label: string;
  /** Whether its titles have their quality in common, as those of a row above do. */
  readonly isOfQuality: boolean;
}

/** Reads the names of all categories, the hidden ones too, among which the others are named. */
function categoriesOf({ categories }: HubTitles, language: string) {
  const prefix = dominantCategoryPrefix(categories);
  const labelOf = labelCategoryRows(categories, language);
  return (listed: ListedCategory): LabelledCategory => ({
    ...listed,
    label: labelOf(listed.category),
    isOfQuality: categoryFamilyOf(listed.category.name, prefix) === 'quality',
  });
}

/** Those with a picture come first, and of these the ones that the viewer understands. */
function heroesFirst(titles: HubTitles, newest: readonly CatalogueTitle[], language: string) {
  const isForeign = (title: CatalogueTitle) => {
    const name = ('rawName' in title && title.rawName) || title.name;
    return languageRank({ name }, language) >= FOREIGN_SUBTITLES;
  };
  const placed = newest.map((title) => ({
    title,
    place: 2 * Number(!isPictured(titles, title)) + Number(isForeign(title)),
  }));
  return placed.sort((a, b) => a.place - b.place).map(({ title }) => title);
}

interface OwnListHubInput<Progress> {
  readonly titles: HubTitles;
  readonly list: ListSurvey;
  readonly heroes: readonly CatalogueTitle[];
  readonly categories: readonly LabelledCategory[];
  readonly viewer: ViewerTitles<Progress>;
  entryOf(title: CatalogueTitle): HubEntry;
}

/** No title appears twice above the rows of categories. */
function buildOwnListHub<Progress extends HubProgress>({
  titles,
  list,
  heroes,
  categories,
  viewer,
  entryOf,
}: OwnListHubInput<Progress>): CatalogueHub<Progress> {
  let shown: readonly CatalogueTitle[] = [];
  const take = (ranked: readonly CatalogueTitle[], most: number, isOfCategory = false) => {
    const taken = titles.distinct(ranked, most, shown);
    shown = [...shown, ...taken];
    // The copy that suits the viewer best can lie in another category.
    return taken.map((title) => entryOf(isOfCategory ? title : titles.tileOf(title)));
  };
  const rowOf = (id: EntryRow['id'], ranked: readonly CatalogueTitle[], most: number): EntryRow | null => {
    const entries = take(ranked, most);
    return entries.length < FEWEST_IN_ROW ? null : { id, kind: 'posters', entries };
  };

  const hero = take(heroes, HERO_LENGTH);
  // A short list has to last for all rows.
  const rowLength = Math.min(ROW_LENGTH, Math.ceil(list.count / 4));
  const newest = rowOf(list.hasDates ? 'listAdded' : 'listNewest', list.newest, rowLength);
  const best = take(list.bestRated, Math.min(TOP_LENGTH, rowLength));
  const inUhd = rowOf('listUhd', list.inUhd, rowLength);
  const ofCategories = categories
    .filter(({ isOfQuality }) => !(isOfQuality && inUhd))
    .slice(0, MOST_CATEGORIES)
    .map(({ category, label, count, newest }): EntryRow => {
      shown = [];
      const platform = platformOfCategoryName(category.name);
      const facts = { category: { ids: category.id, label, platform }, total: count };
      return { id: 'listCategory', kind: 'posters', entries: take(newest, ROW_LENGTH, true), ...facts };
    })
    .filter(({ entries }) => entries.length >= FEWEST_IN_ROW);
  shown = [];
  const all = ofCategories.length > 0 ? [] : take(list.newest, ROW_LENGTH);
  const rows: (HubRow<Progress> | null)[] = [
    resumeRow(viewer.progress),
    newest,
    best.length < FEWEST_IN_TOP ? null : { id: 'listRated', kind: 'top10', entries: best },
    favouritesRow(viewer.favourites, entryOf),
    inUhd,
    platformsRow(titles, list.byPlatform),
    ...ofCategories,
    all.length > 0 ? { id: 'listAll', kind: 'posters', entries: all } : null,
  ];
  return {
    kind: titles.kind,
    hero,
    isAwaitingHero: false,
    rows: rows.filter((row) => row !== null),
    byPlatform: list.byPlatform,
    genreNames: NO_GENRES,
  };
}
