export type { FilmDetail } from '#provider/catalogue/film_detail.ts';
export { categoryIdsOf, isInCategories } from '#provider/catalogue/item_categories.ts';
export { type CatalogueServices, useCatalogue, useCatalogueMatcher } from './catalogue_services.ts';
export { EpisodeLists, type KnownEpisodes } from './details/episode_lists.ts';
export {
  areInOneRow,
  type EpisodeNumber,
  episodesInOrder,
  episodesOf,
  followingEpisode,
  isBefore,
  keyOfNumber,
} from './details/episode_order.ts';
export { episodePlot } from './details/episode_plot.ts';
export { EpisodeSeriesMemory } from './details/episode_series_memory.ts';
export { FilmDetailSources } from './details/film_detail_sources.ts';
export type { IdentifiedDetail } from './details/identified_detail.ts';
export { hasEpisodes, SeriesDetailSources } from './details/series_detail_sources.ts';
export { findEpisode, resolveSeriesForEpisode } from './details/series_details.ts';
export { askForWholeDetail, isWholeDetail } from './details/whole_detail.ts';
export { type CatchUpEntry, replayDays } from './guide/catch_up.ts';
export { GuideService } from './guide/guide_service.ts';
export {
  airingProgress,
  isAiringAt,
  type Programme,
  programmeAt,
  readXtreamGuide,
} from './guide/programme.ts';
export type { ChannelGuideState } from './guide/programme_guide.ts';
export { useDayName } from './guide/use_day_name.ts';
export { useReplays } from './guide/use_replays.ts';
export { HIDDEN_KINDS, type HiddenCategoryKind } from './hidden/hidden_categories.ts';
export { HiddenCategoriesService } from './hidden/hidden_categories_service.ts';
export { HiddenCategoriesStore } from './hidden/hidden_categories_store.ts';
export { ChannelLogo, ChannelMonogram } from './live/channel_logo.tsx';
export { LiveTvService } from './live/live_tv_service.ts';
export { LiveTvStore } from './live/live_tv_store.ts';
export { useHaveFavouritesFailed } from './live/use_have_favourites_failed.ts';
export {
  type Availability,
  type AvailabilityQuery,
  CatalogueMatcher,
  compareClientMatchItems,
} from './matching/catalogue_matcher.ts';
export { entryOf, titlesOf, type WantedTitle, withTmdbId } from './matching/find_title.ts';
export { knownTitle } from './matching/known_title.ts';
export { isOpenedVersion, listedVersionsOf, openedIn } from './matching/listed_versions.ts';
export {
  itemYear,
  type TitleQuery,
  tmdbIdsConflict,
} from './matching/title_match.ts';
export { useAvailability } from './matching/use_availability.ts';
export { useMergedCopies } from './matching/use_merged_copies.ts';
export { CatalogueLoadGate } from './services/catalogue_load_gate.ts';
export { CatalogueSources } from './services/catalogue_source.ts';
export { CatalogueStart } from './services/catalogue_start.ts';
export { BackendSource } from './services/sources/backend_source.ts';
export { M3uSource } from './services/sources/m3u_source.ts';
export { PortalSource } from './services/sources/portal_source.ts';
export { XtreamSource } from './services/sources/xtream_source.ts';
export type { CatalogueParts } from './stores/catalogue_store.ts';
export { FilmStore } from './stores/film_store.ts';
export type { LoadOptions } from './stores/load_ticket.ts';
export type { KeptNumber, MovedNumbers } from './stores/moved_numbers.ts';
export { SeriesStore } from './stores/series_store.ts';
export {
  type CatalogueTitle,
  nameOfTitle,
} from './stores/title_index.ts';
export { ROW_LENGTH, type Titles } from './stores/title_store.ts';
export type { ListedTitle } from './stores/tmdb_lists.ts';
export { withUnchangedOf } from './stores/unchanged.ts';
export {
  catalogueRatingScale,
  durationMinutesFromText,
  genresOf,
  type KnownFacts,
  normalisedRating,
  ratingOfTitle,
  runtimeLabel,
  yearOfTitle,
} from './title_facts.ts';
export {
  type CollectionLink,
  linkToBackendTitle,
  linkToTitle,
  type PersonLink,
  type TitleLink,
  type TitleLinkKinds,
  type TitleLinks,
} from './title_links.ts';
export { useDetailFailureText, useListFailureText } from './use_list_failure_text.ts';
