import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const MovieDetailScreen = lazyPage(
  async () => (await import('../pages/touch/movie_detail_screen.tsx')).MovieDetailScreen,
);
export const SeriesDetailScreen = lazyPage(
  async () => (await import('../pages/touch/series_detail_screen.tsx')).SeriesDetailScreen,
);
export const MediaDetailScreen = lazyPage(
  async () => (await import('../pages/touch/media_detail_screen.tsx')).MediaDetailScreen,
);
export const ExplorerDetailScreen = lazyPage(
  async () => (await import('../pages/tv_explorer/explorer_detail_screen.tsx')).ExplorerDetailScreen,
);
export const ExplorerMovieDetail = lazyPage(
  async () => (await import('../pages/tv_explorer/explorer_movie_detail.tsx')).ExplorerMovieDetail,
);
export const ExplorerSeriesDetail = lazyPage(
  async () => (await import('../pages/tv_explorer/explorer_series_detail.tsx')).ExplorerSeriesDetail,
);
export const TvMovieDetailView = lazyPage(
  async () => (await import('../pages/tv/tv_movie_detail_view.tsx')).TvMovieDetailView,
);
export const TvSeriesDetailView = lazyPage(
  async () => (await import('../pages/tv/tv_series_detail_view.tsx')).TvSeriesDetailView,
);
export const TvTitleDetailPage = lazyPage(
  async () => (await import('../pages/tv/tv_title_detail_page.tsx')).TvTitleDetailPage,
);
