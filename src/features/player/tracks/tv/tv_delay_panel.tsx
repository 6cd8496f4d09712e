/*
 * Shows one column for audio and one for subtitles, each with its present delay and a row for
 * every step. A press goes to `page.parts.delays`, and the figure on screen is read back from the
 * page's view, so the panel keeps no delay of its own. The reset button makes one call without a
 * kind, unlike the steps, which name the column they belong to.
 */
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { formatDelay } from '../format_delay.ts';
import { DELAY_STEPS_MS, type Delayed } from '../track_delays.ts';
import styles from './tv_delay_panel.module.css';

/** Adjusts audio and subtitles that are out of sync with the picture. */
export function TvDelayPanel({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  return (
    <div className={styles.panel}>
      <Column page={page} kind="audio" />
      <Column page={page} kind="subtitle" />
      <footer>
        <TvButton
          icon="retry"
          label={t('playerControls.reset')}
          onPressed={() => page.parts.delays.reset()}
        />
      </footer>
    </div>
  );
}

const OF = {
  audio: { glyph: 'audio', label: 'playerControls.audio' },
  subtitle: { glyph: 'audioAndSubtitles', label: 'playerControls.subtitles' },
} as const;

function Column({ page, kind }: { page: PlayerScreenState; kind: Delayed }) {
  const { t, i18n } = useTranslation();
  // Selects the delay of this column's kind alone, in milliseconds. At 0 the expression `delayMs
  // !== 0 || undefined` gives undefined, so React leaves out `data-changed`; at -100 or 100 the
  // attribute is present.
  const delayMs = useNotifier(page, ({ view }) => view.delaysMs[kind]);
  return (
    <section className={styles.column} aria-label={t(OF[kind].label)}>
      <h3>
        <AppIcon glyph={OF[kind].glyph} size="1.4em" colour="var(--accent-colour)" />
        {t(OF[kind].label)}
      </h3>
      <output data-changed={delayMs !== 0 || undefined} dir="ltr">
        {formatDelay(i18n.language, delayMs)}
      </output>
      {DELAY_STEPS_MS.map((stepMs) => (
        <OptionRow
          key={stepMs}
          label={t(stepMs < 0 ? 'playerControls.syncEarlier' : 'playerControls.syncLater')}
          trailing={<b dir="ltr">{formatDelay(i18n.language, stepMs)}</b>}
          onPress={() => page.parts.delays.shift(kind, stepMs)}
        />
      ))}
    </section>
  );
}
