/*
 * Draws a row of four step buttons around the current value for each kind of delay. A press goes
 * to `shift` or `reset` of the page's delay part, which puts the new value into the page's view.
 * The components read it back from there with `useNotifier` and hold no delay of their own.
 */
import { useTranslation } from 'react-i18next';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import { formatDelay } from '../format_delay.ts';
import { DELAY_STEPS_MS, DELAYED, type Delayed } from '../track_delays.ts';
import styles from './delay_panel.module.css';

/** Adjusts audio and subtitles that are out of sync with the picture. */
export function DelayPanel({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const { audio, subtitle } = useNotifier(page, ({ view }) => view.delaysMs);
  return (
    <section className={styles.panel} aria-label={t('playerControls.avSync')}>
      <header>
        <h3>{t('playerControls.avSync')}</h3>
        {(audio !== 0 || subtitle !== 0) && (
          <button type="button" onClick={() => page.parts.delays.reset()}>
            {t('playerControls.reset')}
          </button>
        )}
      </header>
      <p>{t('playerControls.avSyncHint')}</p>
      {DELAYED.map((kind) => (
        <DelayRow key={kind} page={page} kind={kind} />
      ))}
    </section>
  );
}

const LABELS = { audio: 'playerControls.audio', subtitle: 'playerControls.subtitles' } as const;

function DelayRow({ page, kind }: { page: PlayerScreenState; kind: Delayed }) {
  const { t, i18n } = useTranslation();
  const delayMs = useNotifier(page, ({ view }) => view.delaysMs[kind]);
  // The names rely on `DELAY_STEPS_MS` holding four steps in rising order: -500, -100, 100, 500.
  // The first two stand before the value and the last two after it, and `dir="ltr"` keeps them so
  // in right-to-left languages.
  const [farEarlier, earlier, later, farLater] = DELAY_STEPS_MS.map((stepMs) => {
    const step = formatDelay(i18n.language, stepMs);
    return (
      <PressableSurface
        key={stepMs}
        cornerRadius={10}
        label={`${t(LABELS[kind])} ${step}`}
        onTap={() => {
          selectionHaptic();
          // Passes the difference, not a new total, so quick presses add up in `shift` even before
          // this row has rendered again.
          page.parts.delays.shift(kind, stepMs);
        }}
      >
        {() => <span className={styles.step}>{step.replace(/\s?s$/, '')}</span>}
      </PressableSurface>
    );
  });
  return (
    <div className={styles.row}>
      <span>{t(LABELS[kind])}</span>
      <div className={styles.steps} dir="ltr">
        {farEarlier}
        {earlier}
        <output data-changed={delayMs !== 0 || undefined}>{formatDelay(i18n.language, delayMs)}</output>
        {later}
        {farLater}
      </div>
    </div>
  );
}
