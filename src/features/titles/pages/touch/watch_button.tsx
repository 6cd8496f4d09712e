import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import type { WatchButtonState } from '../../data/watch_labels.ts';
import { ProgressBar } from '../../parts/sections.tsx';
import styles from './watch_button.module.css';

/** The main button of a page. `filmWatchState` and `seriesWatchState` give its label and progress. */
export function WatchButton({
  icon = 'play',
  label,
  progress,
  isOn,
  isBusy,
  onPress,
}: WatchButtonState & {
  icon?: Glyph;
  /** The state of a button that is a toggle. */
  isOn?: boolean;
  isBusy: boolean;
  onPress: (() => void) | undefined;
}) {
  const { isWideLayout } = useLayoutMetrics();
  return (
    // A disabled button would lose the focus while the player is being prepared.
    <PressableSurface pressed={isOn} onTap={isBusy ? () => {} : onPress}>
      {() => (
        <span
          className={styles.watch}
          data-wide={isWideLayout || undefined}
          data-on={isOn || undefined}
          data-disabled={isBusy || !onPress || undefined}
          aria-busy={isBusy}
        >
          {isBusy ? <Spinner size={22} /> : <AppIcon glyph={icon} size="1.6em" />}
          {label}
          {progress !== undefined && <ProgressBar fraction={progress} className={styles.progress} />}
        </span>
      )}
    </PressableSurface>
  );
}
