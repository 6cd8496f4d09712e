/*
 * Shows the curated films, series or actors in the TV grid, without a search field. The list is
 * observed through its state, and its value is turned into what the grid expects: undefined while
 * loading, otherwise a list that may be empty.
 */
import { useTranslation } from 'react-i18next';
import type { FavouriteKind } from '#features/library';
import { useNotifier } from '#kit/use_notifier.ts';
import { FEWEST_PICKS, MOST_PICKS, type TastePicks } from '../../stores/taste_picks.ts';
import { PickTile } from '../pick_tile.tsx';
import { TvPickGrid } from './tv_pick_grid.tsx';

const TEXTS = {
  movie: { title: 'postRegistration.tvWhichMovies', empty: 'postRegistration.noMovieFound' },
  series: { title: 'postRegistration.tvWhichSeries', empty: 'postRegistration.noSeriesFound' },
  actor: { title: 'postRegistration.tvWhichActors', empty: 'postRegistration.noActorFound' },
} as const;

export function TvFavouritesGridStep({
  kind,
  picks,
  onLeave,
}: {
  kind: FavouriteKind;
  picks: TastePicks;
  onLeave: (action: 'next' | 'skip') => void;
}) {
  const { t } = useTranslation();
  const candidates = picks.candidates[kind];
  // Observing the state renders the step again when it changes; `isLoading` and `value` are then
  // read from the list itself.
  const state = useNotifier(candidates, (c) => c.state);
  // The failure text can show only when there are no items, because the grid draws `emptyText`
  // just for an empty list. Retry is passed in every case, so an empty list that did load offers
  // it too.
  return (
    <TvPickGrid
      title={t(TEXTS[kind].title)}
      hint={t('postRegistration.tvSelectionHint', { min: FEWEST_PICKS[kind], max: MOST_PICKS })}
      items={state.kind === 'idle' || candidates.isLoading ? undefined : (candidates.value ?? [])}
      emptyText={t(state.kind === 'failed' ? 'common.loadFailedTitle' : TEXTS[kind].empty)}
      onRetry={() => void candidates.refresh()}
      idOf={(item) => item.tmdbId}
      tile={(item, isPicked) => <PickTile item={item} isPicked={isPicked} />}
      columns={8}
      minimum={FEWEST_PICKS[kind]}
      maximum={MOST_PICKS}
      saved={picks.pickedOf(kind)}
      leave={{ label: t('postRegistration.skip'), onPressed: () => onLeave('skip') }}
      confirm={{
        label: t('postRegistration.continue_'),
        onPressed(picked) {
          // Called only once the minimum is reached, as the grid gives its confirm button no
          // action before that.
          picks.save(kind, picked);
          onLeave('next');
        },
      }}
    />
  );
}
