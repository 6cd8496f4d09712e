/*
 * Shows the choices of `useSpeedChoices` as one row in a sheet. A tap sets the speed on the
 * engine, and the mark follows the engine's state.
 */
import { useTranslation } from 'react-i18next';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { ControlsSheet } from '../../touch/controls_sheet.tsx';
import { useSpeedChoices } from '../track_choices.ts';
import { SmallChoices } from './small_choices.tsx';

/** The chosen speed lasts until the player closes. */
export function SpeedSheet({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  return (
    <ControlsSheet glyph="speed" title={t('playerControls.playbackSpeed')}>
      <SmallChoices choices={useSpeedChoices(page)} />
    </ControlsSheet>
  );
}
