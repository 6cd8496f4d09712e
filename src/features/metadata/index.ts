export { ArtworkUrls } from './artwork/artwork_urls.ts';
export { OriginalTitleResolver } from './artwork/original_title_resolver.ts';
export { type KnownName, type NamedTitle, ShownTitles } from './artwork/shown_titles.ts';
export { TitleArtwork, type TmdbArtwork } from './artwork/title_artwork.ts';
export { type IdentifiedTitle, type IdSource, TitleIdentities } from './artwork/title_identities.ts';
export { useHeroName } from './artwork/use_hero_name.ts';
export { useShownResult, useShownTitle } from './artwork/use_shown_title.ts';
export {
  type ChannelTrend,
  ExplorerService,
  type SmartSearchResult,
} from './explorer/explorer_service.ts';
export {
  type MatchingStatus,
  PlaylistMatchingService,
} from './explorer/matching_service.ts';
export { useMatchingEnd } from './explorer/use_matching_end.ts';
export { type MetadataServices, useMetadata } from './metadata_services.ts';
export {
  type BackendTitle,
  backendTitle,
  backendTitleToJson,
  parseBackendTitle,
  parseBackendTitles,
  type RecommendationReason,
} from './records/backend_title.ts';
export { genreKeyOf, genreLabel, genreLabels } from './records/genres.ts';
export { type HeroItem, type HomeFeed, parseHomeFeed } from './records/home_feed.ts';
export type {
  CastMember,
  MediaItem,
  StreamDetails,
  TmdbImages,
} from './records/media_item.ts';
export {
  type FilmographyCredit,
  type FrequentCollaborator,
  normalizeTitleKey,
  type PersonFilmography,
  type PersonProfile,
  type SharedFilm,
  type SharedFilms,
} from './records/people.ts';
export {
  type PlaylistVersion,
  playlistVersionRank,
  sortPlaylistVersions,
} from './records/playlist_version.ts';
export type { ReaderContext } from './records/reader_context.ts';
export type {
  ActorSpotlight,
  BecauseYouWatchedRail,
  CuratedList,
  FavouriteActorRail,
  TasteProfile,
  TrendingFeed,
} from './records/sections.ts';
export {
  contentKey,
  titleKindOf,
  tmdbKind,
  tmdbLookupId,
} from './records/title_kind.ts';
export { TmdbApi } from './tmdb/tmdb_api.ts';
export { TmdbClient } from './tmdb/tmdb_client.ts';
export type { TmdbListItem, TmdbNames } from './tmdb/tmdb_records.ts';
