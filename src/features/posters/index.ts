export {
  MoviePosterCard,
  POSTER_CARD_TEXT_HEIGHT,
  PosterTileBody,
  SeriesPosterCard,
} from './browser/browser_cards.tsx';
export { GenreTabRow, SideNavItem, SortChip } from './browser/browser_controls.tsx';
export { MovieRail, PosterRail, SeriesRail } from './browser/browser_rails.tsx';
export { CatalogLoadingSkeleton } from './browser/catalog_loading_skeleton.tsx';
export { TvGenreBar } from './browser/tv_genre_bar.tsx';
export { CollectionCarousel } from './explorer/collection_carousel.tsx';
export {
  ArtworkImage,
  ExplorerPosterRail,
  RailHeader,
  teamColor,
  useDiscoveryLayout,
} from './explorer/explorer_poster_rail.tsx';
export { HeroPageIndicator } from './hero/hero_parts.tsx';
export { catalogRatingScale, normalisedRating } from './hero/hero_slide.ts';
export { MovieHeroCarousel, SeriesHeroCarousel } from './hero/title_hero_carousels.tsx';
export { TvHeroGradient } from './hero/tv_hero_gradient.tsx';
export { useCarouselClock } from './hero/use_carousel_clock.ts';
export { useHeroImages } from './hero/use_hero_images.ts';
export {
  AllCategoriesCard,
  CatalogFilterChip,
  CatalogSearchField,
  RoundIconButton,
} from './hub/catalog_controls.tsx';
export { CatalogPlatformCard } from './hub/catalog_platform_card.tsx';
export { CatalogPosterGrid } from './hub/catalog_poster_card.tsx';
export { RankNumeral } from './hub/catalog_rails.tsx';
export { CatalogSection } from './hub/catalog_section.tsx';
export {
  HeroActionButtons,
  HeroTitleArt,
  PlatformHeroCard,
  TitleArt,
  useMyList,
} from './hub/hero_pieces.tsx';
export { CollectionBackdrop, PosterFan, useCollectionBackdrop } from './people/collection_artwork.tsx';
export { CollectionFilmCard, NumberedFilmCard, SharedFilmRow } from './people/film_cards.tsx';
export type { PosterServices } from './poster_services.ts';
export { useCatalogLayout } from './records/catalog_layout.ts';
export {
  CATEGORY_SORTS,
  type CatalogActions,
  type CategorySort,
  type CategoryTab,
  catalogDisplayTitle,
  entryMetaLine,
  familyLabels,
  kindOfTitle,
  posterOfTitle,
  primaryQualityLabel,
} from './records/catalog_records.ts';
export { catalogRowHeader, titleCountText } from './records/catalog_row_header.ts';
export {
  foldSearchText,
  nameColour,
} from './records/catalog_text.ts';
export { platformStyles } from './records/platform_styles.ts';
export { useArtworkAccent, warmArtworkAccent } from './tiles/artwork_accent.ts';
export { ArtworkPrefetcher } from './tiles/artwork_prefetcher.ts';
export {
  AvailabilityBadge,
  BadgeBox,
  PlatformBadge,
  RankBadge,
  RatingChip,
  StarRating,
  UhdBadge,
} from './tiles/badges.tsx';
export { CatalogImage, TvPosterImage } from './tiles/poster_tile.tsx';
export { PressableCard } from './tiles/pressable_card.tsx';
export { Rail, useIsNear } from './tiles/rail.tsx';
