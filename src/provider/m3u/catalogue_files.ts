import type { FilePath } from '#platform/contract.ts';
import type { PlaylistEnd } from '#text/m3u/m3u_entries.ts';

/** The files of a catalogue that the device made of a playlist, within a folder of its own. */
export type CatalogueDirectory = FilePath;

/**
 * For a second pass over the playlist, so that nobody who follows the files of the first one mixes the two.
 */
export const secondPassOf = (directory: CatalogueDirectory): CatalogueDirectory => `${directory}-2`;

/** Addresses and episodes are split into this many files, so that playing a film reads only a small one. */
export const SHARDS = 64;

export const catalogueFiles = (directory: CatalogueDirectory) =>
  ({
    live: `${directory}/live.json`,
    liveUrls: `${directory}/live_urls.json`,
    vod: `${directory}/vod.json`,
    series: `${directory}/series.json`,
    categories: `${directory}/categories.json`,
    urls: (id: number) => `${directory}/urls_${id % SHARDS}.json`,
    seriesInfo: (id: number) => `${directory}/seriesinfo_${id % SHARDS}.json`,
    /** Written last: a folder without it is no catalogue. */
    meta: `${directory}/meta.json`,
    /** The size of a shorter playlist that has come since, and may yet prove to be the whole one. */
    shorter: `${directory}/shorter.json`,
  }) satisfies Record<string, FilePath | ((id: number) => FilePath)>;

export interface M3uCatalogueCounts {
  live: number;
  vod: number;
  series: number;
  episodes: number;
}

export interface CatalogueMeta {
  v: 1;
  /** Milliseconds since 1970. */
  savedAt: number;
  /** A hash of the playlist's address. */
  key: string;
  counts: M3uCatalogueCounts;
  end?: PlaylistEnd | undefined;
}
