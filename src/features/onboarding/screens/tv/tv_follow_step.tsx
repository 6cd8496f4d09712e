/*
 * Offers the follow choices in the TV grid, with a search field that decides which ones are
 * listed. The status from `useFollowChoices` is translated into the grid's own terms, since the
 * grid has no status prop. Confirmed picks go to the follow editor, and then the step is left.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAgenda, useFollowChoices } from '#features/agenda';
import { FEWEST_FOLLOWS, MOST_PICKS, type TastePicks } from '../../stores/taste_picks.ts';
import { FollowPickTile } from '../pick_tile.tsx';
import { TvPickGrid } from './tv_pick_grid.tsx';

/** Lets the viewer pick teams, competitions and players to follow. */
export function TvFollowStep({
  picks,
  onLeave,
}: {
  picks: TastePicks;
  onLeave: (action: 'next' | 'skip') => void;
}) {
  const { t } = useTranslation();
  const { followEditor } = useAgenda();
  const [text, setText] = useState('');
  const { status, items, emptyText, retry } = useFollowChoices(text, picks.followed);
  // Loading becomes undefined, which shows the spinner. A failure becomes an empty list even if
  // the hook still has items, so that the error text and the retry button appear. A search without
  // matches keeps the hook's text and gets no retry, as nothing failed.
  return (
    <TvPickGrid
      title={t('postRegistration.followTitle')}
      hint={t('postRegistration.tvSelectionHint', { min: FEWEST_FOLLOWS, max: MOST_PICKS })}
      search={{ value: text, onChange: setText, hint: t('discovery.follow.searchHint') }}
      items={status === 'loading' ? undefined : status === 'failed' ? [] : items}
      emptyText={status === 'failed' ? t('common.loadFailedTitle') : emptyText}
      onRetry={status === 'failed' ? retry : undefined}
      idOf={({ key }) => key}
      tile={(choice, isPicked) => <FollowPickTile choice={choice} isPicked={isPicked} />}
      columns={8}
      minimum={FEWEST_FOLLOWS}
      maximum={MOST_PICKS}
      saved={picks.followed}
      leave={{ label: t('postRegistration.skip'), onPressed: () => onLeave('skip') }}
      confirm={{
        label: t('postRegistration.continue_'),
        onPressed(picked) {
          // Stored before leaving, because the selection lives in the grid and goes when the step
          // is unmounted.
          picks.follow(picked, followEditor);
          onLeave('next');
        },
      }}
    />
  );
}
