/*
 * Names the metadata services that the app provides and gives components one typed hook to reach
 * them. The service imports are types only, so loading this module does not load the services
 * themselves.
 */
import type { BackendClient } from '#core/net/backend_client.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { ArtworkUrls } from './artwork/artwork_urls.ts';
import type { OriginalTitleResolver } from './artwork/original_title_resolver.ts';
import type { ShownTitles } from './artwork/shown_titles.ts';
import type { TitleArtwork } from './artwork/title_artwork.ts';
import type { ExplorerService } from './explorer/explorer_service.ts';
import type { ReaderContext } from './records/reader_context.ts';
import type { TmdbApi } from './tmdb/tmdb_api.ts';
import type { TmdbClient } from './tmdb/tmdb_client.ts';

export interface MetadataServices {
  readonly artworkUrls: ArtworkUrls;
  readonly tmdbApi: TmdbApi;
  readonly tmdb: TmdbClient;
  readonly shownTitles: ShownTitles;
  readonly titleArtwork: TitleArtwork;
  readonly originalTitles: OriginalTitleResolver;
  readonly explorerService: ExplorerService;
}
/**
 * Besides the services, callers get the reader context and the backend client, which
 * `useMatchingEnd` takes from here as `http`.
 */
export const useMetadata = servicesHook<
  MetadataServices & ReaderContext & { readonly http: BackendClient }
>();
