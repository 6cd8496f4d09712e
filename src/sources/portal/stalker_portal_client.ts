import type { Platform } from '../../platform/platform.ts';
import type { LiveChannel, SeriesItem, VodMovie } from '../catalogue/records.ts';
import type { SeriesDetail } from '../catalogue/series_detail.ts';
import type { SourceWork } from '../source_work.ts';
import type { PortalStreamLink, PortalStreams } from '../streams/stream_addresses.ts';
import type { StreamHeaders } from '../streams/stream_headers.ts';
import type { PortalCredentials } from './portal_credentials.ts';

export type PortalCategory = { category_id: string; category_name: string; is_adult: boolean };
export interface PortalSeriesPage {
  readonly series: readonly SeriesItem[];
  /** Titles of the whole category, as the portal counts them. */
  readonly total: number;
  /** Null at the end of the category. */
  readonly nextPage: number | null;
}
export interface PortalVodPage extends PortalSeriesPage {
  readonly films: readonly VodMovie[];
}

export interface StalkerPortalClientOptions {
  platform: Pick<Platform, 'http' | 'files'>;
  work: SourceWork;
  /** Where the client of the playlist in use leaves the headers for its streams; one that only checks has none. */
  streamHeaders?: StreamHeaders;
}

/**
 * Asks the set-top box portal of the playlist in use. Null means that there is no answer to be had: no portal, one that
 * cannot be reached or refuses, or another portal since the question. Only `ensurePortalSession` fails.
 */
export class StalkerPortalClient implements PortalStreams {
  /** For each request. */
  requestTimeoutMs = 12_000;

  constructor(protected readonly options: StalkerPortalClientOptions) {}

  get credentials(): PortalCredentials | null {
    return null;
  }
  get hasCredentials() {
    return this.credentials !== null;
  }
  /** Grows with every other portal. */
  get generation() {
    return 0;
  }

  setPortalCredentials(_credentials: PortalCredentials | null) {}

  /** False without a portal; fails when it cannot be reached or refuses the box. */
  async ensurePortalSession(_force = false) {
    return false;
  }

  async portalGenres(): Promise<PortalCategory[] | null> {
    return null;
  }
  async portalCategories(_kind: 'movies' | 'series'): Promise<PortalCategory[] | null> {
    return null;
  }
  /** Callers at the same time share one answer. */
  async portalAllChannelsOnce(): Promise<LiveChannel[] | null> {
    return null;
  }

  /** Reads from `page` on until there are `maxItems` titles or the category ends. */
  async loadPortalVodPage(_categoryId: string, _maxItems: number, _page = 1): Promise<PortalVodPage | null> {
    return null;
  }
  async loadPortalSeriesPage(
    _categoryId: string,
    _maxItems: number,
    _page = 1,
  ): Promise<PortalSeriesPage | null> {
    return null;
  }
  async portalSeriesInfo(_seriesId: number): Promise<SeriesDetail | null> {
    return null;
  }

  async portalLinkForStream(_streamId: number): Promise<PortalStreamLink | null> {
    return null;
  }
  portalDirectLiveUrl(_streamId: number): string | null {
    return null;
  }
  async portalMovieLink(_streamId: number, _categoryId: string | null): Promise<PortalStreamLink | null> {
    return null;
  }
  async portalEpisodeLink(_episodeId: number): Promise<PortalStreamLink | null> {
    return null;
  }

  /** Drops what is still being answered. */
  dispose() {}
}
