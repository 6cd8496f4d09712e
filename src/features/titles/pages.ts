import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const MovieDetailScreen = lazyPage(
  async () => (await import('./playlist_title/phone/movie_detail_screen.tsx')).MovieDetailScreen,
);
export const SeriesDetailScreen = lazyPage(
  async () => (await import('./playlist_title/phone/series_detail_screen.tsx')).SeriesDetailScreen,
);
