import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const FilmDetailScreen = lazyPage(
  async () => (await import('../pages/touch/film_detail_screen.tsx')).FilmDetailScreen,
);
export const SeriesDetailScreen = lazyPage(
  async () => (await import('../pages/touch/series_detail_screen.tsx')).SeriesDetailScreen,
);
export const MediaDetailScreen = lazyPage(
  async () => (await import('../pages/touch/media_detail_screen.tsx')).MediaDetailScreen,
);
export const TvFilmDetailView = lazyPage(
  async () => (await import('../pages/tv/tv_film_detail_view.tsx')).TvFilmDetailView,
);
export const TvSeriesDetailView = lazyPage(
  async () => (await import('../pages/tv/tv_series_detail_view.tsx')).TvSeriesDetailView,
);
export const TvTitleDetailPage = lazyPage(
  async () => (await import('../pages/tv/tv_title_detail_page.tsx')).TvTitleDetailPage,
);
