import type { PlaylistItem } from '#core/titles.ts';
import type { EpisodeNumber, FilmDetail } from '#features/catalogue';
import type { WatchProgressItem } from '#features/library';
import type { MediaItem } from '#features/metadata';
import type { Film, Series } from '#provider/catalogue/records.ts';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';

export type LaunchRequest = TitleRequest | ResumeRequest | AddressRequest;
export type TitleRequest = FilmRequest | EpisodeRequest;

interface VersionRequest {
  /**
   * The film or series that the viewer chose among the versions of the title. It may lie in another playlist
   * than the active one, and then plays through the backend. Without it the launcher picks one.
   */
  readonly version?: PlaylistItem | undefined;
  /** 0 starts from the beginning. Without it, playback continues from the saved position. */
  readonly startPositionMs?: number | undefined;
  /** The viewer asks for the downloaded file, whichever version they have chosen since. */
  readonly isOffline?: boolean | undefined;
}

export interface FilmRequest extends VersionRequest {
  readonly kind: 'film';
  readonly film: Film;
  /** What the page has loaded already. The launch never waits for a detail. */
  readonly detail?: FilmDetail | null | undefined;
}

export interface EpisodeRequest extends VersionRequest {
  readonly kind: 'episode';
  readonly series: Series;
  /** Without it, the unfinished episode plays, or else the first one. */
  readonly episode?: EpisodeItem | EpisodeNumber | undefined;
  /** What the page has loaded already, which saves a request. */
  readonly detail?: SeriesDetail | null | undefined;
  /** The version that `detail` and `episode` belong to. By default `version`, or else the series itself. */
  readonly detailOf?: PlaylistItem | undefined;
}

/**
 * A continue-watching entry. Its ids are checked against the playlist first, because
 * providers renumber streams.
 */
export interface ResumeRequest {
  readonly kind: 'resume';
  readonly entry: WatchProgressItem;
}

/** A film for which the backend has an address but no stream id. Without an id, no progress is saved. */
interface AddressRequest {
  readonly kind: 'address';
  readonly streamUrl: string;
  readonly item: MediaItem;
}

export interface LaunchOptions {
  /** Abort it when the page moves on to another title. It has no effect once the player is open. */
  readonly signal?: AbortSignal | undefined;
  /** The viewer has switched to another version inside the player. */
  readonly onVersionChanged?: ((versionId: number) => void) | undefined;
  /** Reports the launch for the recommendations, with these facts (such as `rail` and `position`) added. */
  readonly interaction?: Readonly<Record<string, unknown>> | undefined;
}

/** 'gone' means that the playlist no longer has the title. */
export type LaunchFailure = 'gone' | 'noEpisodes' | 'noAddress';
/** The viewer has been told of a failure already. 'busy' means that another launch is running. */
export type LaunchOutcome = 'played' | 'busy' | 'cancelled' | LaunchFailure;
