import type * as Api from '#api/index.ts';
import { objectsOf, realOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { readTitleName } from '#text/title_names.ts';

export interface SubtitleSearchResult {
  readonly language: string;
  readonly fileId: number;
  readonly fileName: string;
  readonly release: string | null;
  readonly downloadCount: number;
  readonly hearingImpaired: boolean;
  readonly hd: boolean;
  readonly fromTrusted: boolean;
  readonly aiTranslated: boolean;
  /** The frame rate that the file was timed for. */
  readonly fps: number | null;
}

/** The film or episode to find subtitles for. */
export interface SubtitleContent {
  readonly tmdbId?: number | undefined;
  readonly season?: number | undefined;
  readonly episode?: number | undefined;
  /** Already cleaned by `subtitleSearchTitle`. */
  readonly title: string;
}

/** Rows without a file id cannot be downloaded and are left out. */
export const readSubtitleResults = (rows: unknown): SubtitleSearchResult[] =>
  objectsOf(rows)
    .map((row: Api.Unread<Api.SubtitleFile>) => ({
      language: textOf(row.language) ?? 'en',
      fileId: wholeNumberOf(row.fileId) ?? 0,
      fileName: textOf(row.fileName) ?? '',
      release: textOf(row.release),
      downloadCount: wholeNumberOf(row.downloadCount) ?? 0,
      hearingImpaired: row.hearingImpaired === true,
      hd: row.hd === true,
      fromTrusted: row.fromTrusted === true,
      aiTranslated: row.aiTranslated === true,
      fps: realOf(row.fps),
    }))
    .filter(({ fileId }) => fileId >= 1);

export const subtitleResultLabel = ({ release, fileName }: SubtitleSearchResult) =>
  release?.trim() || fileName;

/** "EN · The.Crossing.2021.1080p" */
export const labelWithLanguage = (result: SubtitleSearchResult) =>
  `${result.language.toUpperCase()} · ${subtitleResultLabel(result)}`;

export function formatDownloadCount(count: number) {
  if (count < 1000) return `${count}`;
  if (count < 1_000_000) return `${Math.round(count / 1000)} k`;
  const millions = count / 1_000_000;
  const text = millions >= 10 ? `${Math.round(millions)}` : millions.toFixed(1);
  return `${text.replace('.', ',').replace(',0', '')} M`;
}

/** Identifies the content in the cache index. Null if it has neither an id nor a title. */
export function subtitleContentKey({ tmdbId, season, episode, title }: SubtitleContent) {
  const part = `${season ?? '-'}:${episode ?? '-'}`;
  if (tmdbId) return `tmdb:${tmdbId}:${part}`;
  return title.trim() ? `q:${title.trim().toLowerCase()}:${part}` : null;
}

/** Turns a playlist's title into a query: "The Crossing (2010) [FHD] MULTI" becomes "The Crossing 2010". */
export function subtitleSearchTitle(name: string) {
  const { title, year } = readTitleName(name);
  return year === null ? title : `${title} ${year}`;
}
