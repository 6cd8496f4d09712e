import type { TitleLink } from '#features/catalogue';
import type { LazyPage } from '#kit/navigation/lazy_page.tsx';
import type { RouteStyle } from '#kit/navigation/navigator.ts';
import { fadeInRoute, tvFadeRoute } from '#kit/navigation/routes.tsx';
import type { Film, Series } from '#provider/catalogue/records.ts';
import {
  FilmDetailScreen,
  MediaDetailScreen,
  SeriesDetailScreen,
  TvFilmDetailView,
  TvSeriesDetailView,
  TvTitleDetailPage,
} from './pages.ts';

/** A family of title pages. */
export interface TitlePages {
  readonly Film: LazyPage<{ film: Film }>;
  readonly Series: LazyPage<{ series: Series }>;
  /** For a title that has not been found in the active playlist. */
  readonly Unlisted: LazyPage<{ link: TitleLink }>;
  readonly route: RouteStyle;
}

const touch: TitlePages = {
  Film: FilmDetailScreen,
  Series: SeriesDetailScreen,
  Unlisted: MediaDetailScreen,
  route: fadeInRoute,
};

const television: TitlePages = {
  Film: TvFilmDetailView,
  Series: TvSeriesDetailView,
  Unlisted: TvTitleDetailPage,
  route: tvFadeRoute,
};

export const titlePagesFor = (isTvDevice: boolean) => (isTvDevice ? television : touch);

/** Fetches the code of the layout's pages, so that the first tap on a title does not wait for it. */
export function preloadTitlePages(isTvDevice: boolean) {
  const { Film, Series, Unlisted } = titlePagesFor(isTvDevice);
  for (const page of [Film, Series, Unlisted]) void page.preload();
}
