/*
 * Feeds the shared picker grid with films, series or actors. The search text lives in the step and
 * is trimmed before it picks the source: a long enough query goes to the remote search, a shorter
 * one filters the curated list by title. Either source is reduced to the same status, items and
 * retry, which are spread into the grid. On continue the chosen items go to the picks store first,
 * and then the step is left.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FavouriteItem, type FavouriteKind, FavouriteSearch } from '#features/library';
import { useNotifier } from '#kit/use_notifier.ts';
import { comparableWords, hasWords } from '#text/plain_letters.ts';
import { FEWEST_PICKS, MOST_PICKS, type TastePicks } from '../../stores/taste_picks.ts';
import { PickTile } from '../pick_tile.tsx';
import { PickerStep } from './picker_step.tsx';

/**
 * `as const` keeps the glyph names and text keys as literal types instead of plain strings. Series
 * have a counter key of their own, so their wording can differ from that of films and actors.
 */
const VARIANTS = {
  movie: {
    glyph: 'filmOn',
    title: 'postRegistration.whichMovies',
    counter: 'postRegistration.selectedCount',
    hint: 'postRegistration.searchMovie',
    loading: 'postRegistration.loadingPopularMovies',
    nothing: 'postRegistration.noMovieFound',
  },
  series: {
    glyph: 'seriesOn',
    title: 'postRegistration.andSeries',
    counter: 'postRegistration.selectedFemCount',
    hint: 'postRegistration.searchSeries',
    loading: 'postRegistration.loadingPopularSeries',
    nothing: 'postRegistration.noSeriesFound',
  },
  actor: {
    glyph: 'star',
    title: 'postRegistration.favoriteActors',
    counter: 'postRegistration.selectedCount',
    hint: 'postRegistration.searchActor',
    loading: 'postRegistration.loadingPopularActors',
    nothing: 'postRegistration.noActorFound',
  },
} as const;
/** Shorter texts only filter the titles that are already there. */
const SHORTEST_TITLE_QUERY = 3;

/**
 * Lets the viewer pick favourite films, series or actors. The wizard moves on while
 * the picks are being saved.
 */
export function FavouritePickerStep({
  kind,
  picks,
  onLeave,
}: {
  kind: FavouriteKind;
  picks: TastePicks;
  onLeave: (action: 'next' | 'skip') => void;
}) {
  const { t } = useTranslation();
  const variant = VARIANTS[kind];
  const [text, setText] = useState('');
  return (
    <PickerStep
      kind={kind}
      glyph={variant.glyph}
      title={t(variant.title)}
      subtitle={t('postRegistration.selectMinMax', { min: FEWEST_PICKS[kind], max: MOST_PICKS })}
      counterOf={(count) => t(variant.counter, { count })}
      search={{ value: text, onChange: setText, hint: t(variant.hint) }}
      loadingText={t(variant.loading)}
      emptyText={t(variant.nothing)}
      {...usePickerItems(picks, kind, text.trim())}
      idOf={({ tmdbId }: FavouriteItem) => tmdbId}
      tile={(item, isPicked) => <PickTile item={item} isPicked={isPicked} />}
      fewest={FEWEST_PICKS[kind]}
      saved={picks.pickedOf(kind)}
      onSkip={() => onLeave('skip')}
      onContinue={(picked) => {
        // The picks are handed over before the step is left, because leaving can unmount the step
        // together with its selection.
        picks.save(kind, picked);
        onLeave('next');
      }}
    />
  );
}

/** The curated candidates, or what matches the query. */
function usePickerItems(picks: TastePicks, kind: FavouriteKind, query: string) {
  const candidates = picks.candidates[kind];
  // The initialiser runs once per mount. A new search object on each render would restart the
  // effect below each time.
  const [search] = useState(() => new FavouriteSearch(picks.target.service));
  // One letter is enough for actors: "al" is searched remotely for an actor but only filters the
  // curated films. An empty query has length 0 and so stays local for every kind.
  const isRemote = query.length >= (kind === 'actor' ? 1 : SHORTEST_TITLE_QUERY);
  useEffect(() => {
    if (isRemote) void search.searchVodFavourites(query, kind);
    // Runs before the effect starts for the next query and at unmount, so clearing comes ahead of
    // the new search.
    return () => search.clearSearchResults();
  }, [search, isRemote, query, kind]);
  // Both sources are observed on every render, whichever is shown, since hooks may not depend on a
  // condition.
  const found = useNotifier(search, (s) => s.state);
  const curated = useNotifier(candidates, (c) => c.state);

  if (isRemote)
    return {
      status: found.status === 'idle' || found.status === 'searching' ? 'loading' : found.status,
      items: found.searchResults,
      retry: () => void search.searchVodFavourites(query, kind),
    } as const;
  const loaded = candidates.value ?? [];
  // A list whose loading has not begun counts as loading. Otherwise its missing value would pass
  // for a failure on the first render.
  const isLoading = curated.kind === 'idle' || candidates.isLoading;
  // The status looks at the unfiltered list. With 20 titles loaded and a filter that matches none,
  // it is "done" with 0 items, which shows the empty text; with no titles loaded at all it is
  // "failed", which offers a retry.
  return {
    status: isLoading ? 'loading' : loaded.length > 0 ? 'done' : 'failed',
    items: loaded.filter(({ title }) => hasWords(comparableWords(title), comparableWords(query))),
    retry: () => void candidates.refresh(),
  } as const;
}
