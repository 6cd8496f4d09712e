import { type CatalogueTitle, entryOf } from '#features/catalogue';
import { type MediaItem, tmdbLookupId } from '#features/metadata';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { useTitles } from '../titles_services.ts';
import { type RelatedTitle, relatedEntry, useRelatedItems } from './related_titles.ts';
import { linkToItem } from './title_view.ts';
import type { useFilmDetail, useSeriesDetail } from './use_playlist_title.ts';
import { useSimilarItems } from './use_similar_items.ts';

/**
 * "More like this" on a film's page: its saga, then what film data recommend. The provider's category has little in
 * common with the film, so it only helps where there is nothing else. `open` shows another film of the playlist.
 */
export function useMoreLikeFilm(
  { page, film, playlistId, isSettled }: ReturnType<typeof useFilmDetail>,
  open: (film: Film) => void,
): RelatedTitle[] {
  const { sagaFilms } = page;
  const similar = useSimilarItems('movie', film.tmdbId ? tmdbLookupId(film.tmdbId) : null, isSettled);
  const openSimilar = useOpenSimilar((other) => (other.kind === 'movie' ? () => open(other) : null));
  const shownIds = [film, ...sagaFilms].map(({ tmdbId }) => tmdbId);
  const recommended = useRelatedItems(similar, shownIds, openSimilar);
  const listed = similar?.length === 0 ? page.relatedItems : sagaFilms;
  return [...listed.map((other) => relatedEntry(other, playlistId, () => open(other))), ...recommended];
}

/** The same on a series' page. Series have no sagas. */
export function useMoreLikeSeries(
  { series, playlistId, isSettled }: ReturnType<typeof useSeriesDetail>,
  open: (series: Series) => void,
): RelatedTitle[] {
  const { series: allSeries } = useTitles();
  const similar = useSimilarItems('series', series.tmdbId ? tmdbLookupId(series.tmdbId) : null, isSettled);
  const openSimilar = useOpenSimilar((other) => (other.kind === 'series' ? () => open(other) : null));
  const recommended = useRelatedItems(similar, [series.tmdbId], openSimilar);
  const listed = similar?.length === 0 ? allSeries.relatedItems(series) : [];
  return [...listed.map((other) => relatedEntry(other, playlistId, () => open(other))), ...recommended];
}

/** Opens the playlist's copy if `opener` has a way to do it, and else the page of any title. */
function useOpenSimilar(opener: (entry: CatalogueTitle) => (() => void) | null) {
  const { catalogueMatcher, titleLinks } = useTitles();
  return (item: MediaItem) => {
    const entry = entryOf(catalogueMatcher.find(item));
    const open = entry && opener(entry);
    if (open) open();
    else void titleLinks.open('title', linkToItem(item));
  };
}
