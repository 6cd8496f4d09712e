import type { TFunction } from 'i18next';
import type { CatalogueTitle } from '#features/catalogue';
import type { CardItem } from '#features/library';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { formatLine, formatList } from '#kit/theme/formats.ts';
import type { CategoryFamily } from '#text/category_names.ts';
import type { PlatformKey } from '#text/platforms.ts';
import type { CategoryLink, HubEntry } from '../../hub_data/hub.ts';

/** Catalogue screens and components never navigate by themselves; their browser supplies these. */
export interface CatalogueActions {
  openTitle(title: CatalogueTitle): void;
  resumeItem(item: CardItem): void;
  openPlatform(platform: PlatformKey): void;
  openCategory(category: CategoryLink): void;
  openSearch(): void;
  openCategories(): void;
  openMyList(): void;
  /** All titles of the list, the newest first. */
  openAll(): void;
  refreshCatalogue(): void;
}

export interface CategoryTab {
  /** Null is the screen's default tab. */
  readonly id: string | null;
  readonly label: string;
  readonly icon?: Glyph | undefined;
  readonly count?: number | undefined;
  /** A fixed tab, such as the favourites. It shows no count, and a separator follows the last one. */
  readonly pinned?: boolean | undefined;
}

/** In display order; the first is the default. */
export const CATEGORY_SORTS = [
  { sort: 'recent', label: 'catalog.sortRecent' },
  { sort: 'rated', label: 'catalog.sortRated' },
  { sort: 'year', label: 'catalog.sortYear' },
  { sort: 'az', label: 'catalog.sortAz' },
] as const;
export type CategorySort = (typeof CATEGORY_SORTS)[number]['sort'];

export const familyLabels = {
  platform: { chip: 'catalog.familyPlatform', section: 'catalog.familyPlatformSection' },
  picks: { chip: 'catalog.familyPicks', section: 'catalog.familyPicksSection' },
  genre: { chip: 'catalog.familyGenre', section: 'catalog.familyGenreSection' },
  quality: { chip: 'catalog.familyQuality', section: 'catalog.familyQualitySection' },
  lang: { chip: 'catalog.familyLang', section: 'catalog.familyLangSection' },
} as const satisfies Record<CategoryFamily, object>;

/** "2021 · Drama, Crime" */
export function entryMetaLine(
  t: TFunction,
  { year, genreIds }: Pick<HubEntry, 'year' | 'genreIds'>,
  genreNames: ReadonlyMap<number, string>,
) {
  const genres = genreIds.flatMap((id) => genreNames.get(id) ?? []).slice(0, 2);
  return formatLine([year, formatList(t, genres)]);
}
