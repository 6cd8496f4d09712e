/*
 * Connects the follow choices of the agenda to the shared picker grid. The search text is kept
 * here and given to `useFollowChoices`, whose result is spread into the grid and brings the items,
 * status, empty text and retry. Picks are stored through the follow editor before the step is
 * left.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAgenda, useFollowChoices } from '#features/agenda';
import { FEWEST_FOLLOWS, MOST_PICKS, type TastePicks } from '../../stores/taste_picks.ts';
import { FollowPickTile } from '../pick_tile.tsx';
import { PickerStep } from './picker_step.tsx';

/** Lets the viewer pick teams, competitions and players to follow. */
export function TeamPickerStep({
  picks,
  onLeave,
}: {
  picks: TastePicks;
  onLeave: (action: 'next' | 'skip') => void;
}) {
  const { t } = useTranslation();
  const { followEditor } = useAgenda();
  const [text, setText] = useState('');
  // The spread comes first, so a prop written out below would win over one of the same name from
  // the hook.
  return (
    <PickerStep
      {...useFollowChoices(text, picks.followed)}
      kind="team"
      glyph="shield"
      title={t('postRegistration.followTitle')}
      subtitle={t('postRegistration.selectMinMax', { min: FEWEST_FOLLOWS, max: MOST_PICKS })}
      counterOf={(count) => t('postRegistration.selectedFemCount', { count })}
      search={{ value: text, onChange: setText, hint: t('discovery.follow.searchHint') }}
      loadingText={t('postRegistration.tvLoadingCurated')}
      idOf={({ key }) => key}
      tile={(choice, isPicked) => <FollowPickTile choice={choice} isPicked={isPicked} />}
      fewest={FEWEST_FOLLOWS}
      saved={picks.followed}
      onSkip={() => onLeave('skip')}
      onContinue={(picked) => {
        // The editor is passed in from the surrounding services, so the provider above this step
        // decides whose follows are changed.
        picks.follow(picked, followEditor);
        onLeave('next');
      }}
    />
  );
}
