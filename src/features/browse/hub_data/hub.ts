import type { KnownTitle, TitleKind, TitleLook } from '#core/titles.ts';
import type { CatalogueTitle } from '#features/catalogue';
import type { PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { Category } from '#provider/catalogue/records.ts';
import type { PlatformKey } from '#text/platforms.ts';
import type { ListedTitles } from '../data/title_rows.ts';

export const HERO_LENGTH = 5;

/** The films or the series of the playlist. */
export interface HubTitles extends ListedTitles<CatalogueTitle> {
  readonly kind: TitleKind;
  readonly items: readonly CatalogueTitle[];
  readonly categories: readonly Category[];
  /** False when only a part of the list is known, as on a portal. */
  readonly isComplete: boolean;
  /** Null while it is not known how many titles the category has. */
  titleCount(categoryId: string): number | null;
  readonly tmdbLists: ListedTitles<CatalogueTitle>['tmdbLists'] & { readonly isAwaited: boolean };
  readonly index: { readonly otherLanguages: readonly string[] };
}

/** One title of the playlist as a hub shows it, with TMDB's title and artwork where it was matched. */
export interface HubEntry extends KnownTitle {
  readonly entry: CatalogueTitle;
  readonly listedName: string;
  readonly rating: number | null;
  readonly genreIds: readonly number[];
  readonly platform: PlatformKey | null;
  readonly isNewEpisode: boolean;
  readonly catalogueItem: PlatformCatalogueItem | null;
  /** The position among the titles of TMDB's trending list that the playlist has, from 1. */
  readonly rank: number | null;
}

/** The fields of a watch progress entry that the hubs read. */
export interface HubProgress {
  readonly mediaType: string;
  readonly streamId: number;
  readonly positionMs: number;
  readonly durationMs: number;
}

export interface ResumeEntry<Progress> {
  readonly progress: Progress;
  readonly fraction: number;
  readonly minutesLeft: number;
}

export interface PlatformTile {
  readonly platform: PlatformKey;
  /** Null when only a part of the list is known. */
  readonly count: number | null;
  /** The first titles, for the fan of posters. */
  readonly titles: readonly TitleLook[];
}

/** What the page of a category has to know. */
export interface CategoryLink {
  /** A merged category has several, joined by commas. */
  readonly ids: string;
  readonly label: string;
  readonly platform: PlatformKey | null;
}

export type EntryRowId =
  | 'top10'
  | 'favorites'
  | 'recent'
  | 'short'
  | 'bestOf'
  | 'classics'
  | 'newEpisodes'
  | 'gems'
  | 'korean'
  | 'hubTop10'
  | 'hubRecent'
  | 'hubTopRated'
  | 'hubMini'
  | 'hubKorean'
  | 'hubFrench'
  | 'hubGenre'
  | 'listAdded'
  | 'listNewest'
  | 'listRated'
  | 'listUhd'
  | 'listCategory'
  | 'listAll';

/** Without entries it keeps the place of those that are loading. */
export interface EntryRow {
  readonly id: EntryRowId;
  readonly kind: 'posters' | 'top10';
  readonly entries: readonly HubEntry[];
  readonly platform?: PlatformKey;
  readonly genreId?: number;
  readonly genreName?: string;
  /** The category of the playlist whose newest titles these are. "See all" opens it. */
  readonly category?: CategoryLink;
  /** The number of entries before the row was cut, if it is known. */
  readonly total?: number | null;
}

export type HubRow<Progress> =
  | EntryRow
  | { readonly id: 'resume'; readonly kind: 'resume'; readonly resume: readonly ResumeEntry<Progress>[] }
  /** Without tiles it keeps the place of those that are loading. */
  | { readonly id: 'platforms'; readonly kind: 'platforms'; readonly tiles: readonly PlatformTile[] };

/** Whether the row only keeps a place. */
export const isAwaitedRow = (row: HubRow<unknown>) =>
  (row.kind === 'platforms' && row.tiles.length === 0) || (row.kind === 'top10' && row.entries.length === 0);

/** What the Films or the Series tab shows. */
export interface CatalogueHub<Progress> {
  readonly kind: TitleKind;
  readonly hero: readonly HubEntry[];
  /** The hero has none yet, but keeps its place above the rows. */
  readonly isAwaitingHero: boolean;
  readonly rows: readonly HubRow<Progress>[];
  readonly byPlatform: ReadonlyMap<PlatformKey, readonly HubEntry[]>;
  readonly genreNames: ReadonlyMap<number, string>;
}

/** What belongs to the viewer. */
export interface ViewerTitles<Progress> {
  readonly progress: readonly Progress[];
  /** Those that the playlist has. */
  readonly favourites: readonly CatalogueTitle[];
}

/**
 * Makes a hub at once from a list that has been read. Entries that have turned out to be one title since then
 * have one tile. `entryOf` tells what else is known of a title.
 */
export type MakeHub = <Progress extends HubProgress>(
  viewer: ViewerTitles<Progress>,
  entryOf?: (title: CatalogueTitle) => HubEntry,
) => CatalogueHub<Progress>;

export interface HubMaker {
  /** Reads the list in time slices. Returns the same function until something has changed. */
  read(): Promise<MakeHub>;
}

export interface GenreCount {
  readonly genreId: number;
  readonly name: string;
  readonly count: number;
}

export interface PlatformPage {
  /** Null when only a part of the list is known. */
  readonly count: number | null;
  readonly hero: HubEntry;
  readonly genres: readonly GenreCount[];
  readonly rows: readonly EntryRow[];
  readonly entries: readonly HubEntry[];
}

export const emptyHub = (kind: TitleKind): CatalogueHub<never> => ({
  kind,
  hero: [],
  isAwaitingHero: false,
  rows: [],
  byPlatform: new Map(),
  genreNames: new Map(),
});

/** Identifies a title of the playlist across both kinds: "m1234" or "s77". */
export const catalogueItemKey = (item: CatalogueTitle) =>
  item.kind === 'series' ? `s${item.id}` : `m${item.id}`;

export const keyOfEntry = ({ entry }: Pick<HubEntry, 'entry'>) => catalogueItemKey(entry);
