import type * as Api from '#api/index.ts';
import type { Row } from '#core/read_values.ts';
import type { FilmDetail } from './catalogue/film_detail.ts';
import type { SeriesDetail } from './catalogue/series_detail.ts';
import type { TitleDescription } from './catalogue/title_description.ts';

/** Gives the addresses of a playlist's streams. Null means that it has none. */
export interface StreamUrls {
  liveStreamUrl(streamId: number): Promise<string | null>;
  /** Catch-up from `start`, which is in the provider's own time: "2026-05-01:20-00". */
  timeshiftUrl?(streamId: number, durationMinutes: number, start: string): Promise<string | null>;
  /** `categoryId` and `name` help to find the film on a portal. */
  filmStreamUrl(
    streamId: number,
    extension: string,
    categoryId: string | null,
    name?: string,
  ): Promise<string | null>;
  episodeStreamUrl(episodeId: number, extension: string): Promise<string | null>;
}

/**
 * Converts a time on the server's clock, parsed as if it were UTC, to the real
 * instant. Both are in milliseconds.
 */
export type ServerZone = (writtenMs: number) => number;

/** Gives the programmes of channels, as rows of the shape that Xtream servers send. */
export interface ProviderGuide {
  /** Whether the backend cannot read it, so that nobody else need be asked. */
  readonly isOnlyOnDevice: boolean;
  /**
   * The provider has been asked too much. Nobody should ask it for programmes for a
   * while, the backend included.
   */
  readonly isResting?: boolean;
  /**
   * What runs now and next. Fails when the provider cannot be asked. Requests of the
   * background come after the others.
   */
  getShortEpg(streamId: number, limit: number, options?: { isBackground: boolean }): Promise<Row[] | null>;
  /** All that the provider knows, the past included. Fails when the provider cannot be asked. */
  getSimpleDataTable(streamId: number): Promise<Row[] | null>;
  /** The time zone of rows without timestamps. Null when the provider does not report it. */
  zone(): Promise<ServerZone | null>;
  /** Channels have other numbers now. Only for a guide that remembers programmes. */
  forget?(): void;
}

/**
 * What every provider client offers, so that callers need not know which kind of playlist is active. An
 * operation that is missing is one that this kind of provider does not have. Operations return null when the
 * provider does not answer or the login changes meanwhile.
 */
export interface ProviderClient extends StreamUrls {
  /** Increases whenever the login changes. */
  readonly generation: number;
  /** False when films and series arrive category by category, in pages. */
  readonly listsAll: boolean;
  /** When the list was read that lies whole on the device, so that details cost the provider nothing. */
  listReadAt?(): Promise<number | null>;
  /** Whether the provider creates each address on request, for this device and for a short time. */
  readonly linksExpire: boolean;
  /** False when the addresses of files are built from the listed extension, which can be wrong. */
  readonly hasExactAddresses: boolean;
  /** Whether the provider finds titles by their names. Null until that has been tried. */
  canSearch?(): Promise<boolean | null>;

  /** Many servers offer their channels in only one format, whatever they say. Empty for other addresses. */
  otherLiveFormats?(address: string): { address: string; format: Api.LiveFormat }[];
  filmDetail?(streamId: number): Promise<FilmDetail | null>;
  /**
   * Finds a film's description by the name of one of its streams. Only for providers without `filmDetail`.
   */
  filmDescription?(streamId: number, name: string): Promise<TitleDescription | null>;
  seriesDetail(seriesId: number): Promise<SeriesDetail | null>;
  /**
   * Finds the series of an episode whose series id is not known any more. Only offered where the ids of
   * series come from their names, and a film and an episode never share an id.
   */
  seriesOfEpisode?(episodeId: number): Promise<number | null>;
  readonly guide?: ProviderGuide | undefined;
}
