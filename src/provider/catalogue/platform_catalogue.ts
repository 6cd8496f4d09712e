/*
 * Turns the text of a platform catalogue into typed lookups: genre names by number, and titles by
 * platform. parsePlatformCatalogue finds the document and hands its lists of rows to readItems,
 * which converts them one by one through parsePlatformCatalogueItem. Values of the wrong type
 * become null or a default, or are left out. A row without a numeric id is dropped, while one
 * without a title stays.
 */
import type * as Api from '#api/index.ts';
import { isObject, objectsOf, textOf } from '#core/read_values.ts';
import { titleLookupKey } from '#text/title_keys.ts';

/** Which titles the streaming platforms offer, for one kind of title and one language. */
export interface PlatformCatalogue {
  readonly type: string;
  readonly genreNames: ReadonlyMap<number, string>;
  /**
   * A platform without readable titles stays here with an empty list, as long as another one has
   * some.
   */
  readonly platforms: ReadonlyMap<string, readonly PlatformCatalogueItem[]>;
  /** Short films, whatever their platform. */
  readonly short: readonly PlatformCatalogueItem[];
}

export interface PlatformCatalogueItem {
  readonly tmdbId: number;
  readonly title: string;
  readonly titleKey: string;
  /** Empty when the original title is the same or unknown. */
  readonly originalTitleKey: string;
  readonly originalLanguage: string | null;
  readonly genreIds: readonly number[];
  readonly year: number | null;
  readonly rating: number | null;
  readonly voteCount: number;
  /**
   * A whole number: any fraction is cut off, and 0 stands for a missing value.
   */
  readonly popularity: number;
  readonly backdropPath: string | null;
  readonly posterPath: string | null;
  readonly countries: readonly string[];
  readonly isMiniseries: boolean;
}

/** Reads the document, with or without the backend's envelope. Returns null when no platform has a title. */
export function parsePlatformCatalogue(text: string): PlatformCatalogue | null {
  let body: unknown;
  try {
    body = JSON.parse(text);
  } catch {
    return null;
  }
  if (!isObject(body)) return null;
  const document: Api.Unread<Api.PlatformCatalogue> = isObject(body.data) ? body.data : body;
  const platforms = new Map(
    objectsOf(document.platforms).flatMap(({ id, items }: Api.Unread<Api.Platform>) => {
      const key = textOf(id);
      // A later platform with the same id replaces the earlier one in the map.
      return key === null ? [] : [[key, readItems(items)] as const];
    }),
  );
  // Also true when there are no platforms at all. Short films do not count, so a document with
  // nothing else gives null.
  if ([...platforms.values()].every((items) => items.length === 0)) return null;
  const genres = Object.entries(isObject(document.genres) ? document.genres : {}).flatMap(([id, value]) => {
    const name = textOf(value);
    // JSON keys are text: "28" becomes 28 and "-1" becomes -1, while "1.5" or "drama" is skipped.
    return /^-?\d+$/.test(id) && name !== null ? [[Number(id), name] as const] : [];
  });
  return {
    type: textOf(document.type) ?? 'movie',
    genreNames: new Map(genres),
    platforms,
    short: readItems(document.short),
  };
}

const readItems = (items: unknown) =>
  objectsOf(items).flatMap((row) => parsePlatformCatalogueItem(row) ?? []);
/**
 * Cuts towards zero, so 7.9 gives 7 and -7.9 gives -7. A number written as text gives null.
 */
const integerOf = (value: unknown) => (typeof value === 'number' ? Math.trunc(value) : null);
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

function parsePlatformCatalogueItem(row: Api.Unread<Api.PlatformTitle>): PlatformCatalogueItem | null {
  const tmdbId = integerOf(row.id);
  if (tmdbId === null) return null;
  const title = textOf(row.t) ?? '';
  const originalTitle = textOf(row.ot);
  // The year must come first: "1999-03-31" gives 1999, while "31/03/1999" or a missing date ends
  // as null.
  const year = /^\d{4}/.exec(textOf(row.d) ?? '')?.[0];
  return {
    tmdbId,
    title,
    titleKey: titleLookupKey(title),
    originalTitleKey: originalTitle === title ? '' : titleLookupKey(originalTitle),
    originalLanguage: textOf(row.l),
    genreIds: listOf(row.g).flatMap((id) => integerOf(id) ?? []),
    year: year ? Number(year) : null,
    rating: typeof row.v === 'number' ? row.v : null,
    voteCount: integerOf(row.vc) ?? 0,
    popularity: integerOf(row.p) ?? 0,
    backdropPath: textOf(row.bd) || null,
    posterPath: textOf(row.po) || null,
    countries: listOf(row.c).flatMap((code) => textOf(code) ?? []),
    isMiniseries: row.mini === true,
  };
}
