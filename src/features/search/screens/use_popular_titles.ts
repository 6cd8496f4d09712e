import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { KnownTitle } from '#core/titles.ts';
import { knownTitle, linkToBackendTitle, linkToTitle, type TitleLink } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useSearch } from '../search_services.ts';

const MOST_TITLES = 12;

export interface PopularTitle {
  readonly title: KnownTitle;
  readonly link: TitleLink;
}

/** The trending titles of the home that the playlist has, or else TMDB's, films and series in turn. */
export function usePopularTitles(): readonly PopularTitle[] {
  const { homeFeed, films, series, titleRows } = useSearch();
  const trending = useNotifier(homeFeed, ({ feed }) => feed?.trending);
  const filmRow = useNotifier(films, () => titleRows.films.trending);
  const seriesRow = useNotifier(series, () => titleRows.series.trending);
  const fromFeed = useMemo(
    () =>
      (trending ?? [])
        .filter(({ isAvailableInPlaylist }) => isAvailableInPlaylist)
        .map((title): PopularTitle => ({ title, link: linkToBackendTitle(title) })),
    [trending],
  );
  const needsFallback = fromFeed.length === 0;
  useEffect(() => {
    if (needsFallback) void Promise.all([films.tmdbLists.loadTrending(), series.tmdbLists.loadTrending()]);
  }, [needsFallback, films, series]);
  if (!needsFallback) return fromFeed.slice(0, MOST_TITLES);
  return Array.from({ length: Math.max(filmRow.length, seriesRow.length) }, (_, at) => at)
    .flatMap((at) => [filmRow[at], seriesRow[at]])
    .flatMap((entry) =>
      entry ? { title: knownTitle(entry, films.activePlaylistId ?? ''), link: linkToTitle(entry) } : [],
    )
    .slice(0, MOST_TITLES);
}

/** Only film data knows what is popular. */
export function usePopularHeading() {
  const { t } = useTranslation();
  return useOffer('filmData')
    ? { title: t('tvV2.search.popularTitle'), subtitle: t('tvV2.search.popularSub') }
    : { title: t('explorer.featured') };
}
