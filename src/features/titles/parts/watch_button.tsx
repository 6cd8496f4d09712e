/*
 * Draws the play button of a title page from a label, an optional progress and a busy flag. While
 * busy, a spinner replaces the play icon and presses do nothing. The press surface reports its
 * focus to the content, which passes it to the styles as a data attribute.
 */
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { WatchButtonState } from '../data/watch_labels.ts';
import { ProgressBar } from './sections.tsx';
import styles from './watch_button.module.css';

/** The main button of a page. `movieWatchState` and `seriesWatchState` give its label and progress. */
export function WatchButton({
  label,
  progress,
  isBusy,
  onPress,
}: WatchButtonState & { isBusy: boolean; onPress: (() => void) | undefined }) {
  const { isWideLayout } = useLayoutMetrics();
  // It looks disabled both while busy and without an `onPress`, though the busy one still has a
  // tap handler. An undefined `progress` leaves the bar out, whereas 0 draws an empty one.
  return (
    <PressableSurface
      shape="button"
      showRing={false}
      cornerRadius={16}
      scrollAlignment={0.85}
      autofocus
      // A disabled button would lose the focus while the player is being prepared.
      onTap={isBusy ? () => {} : onPress}
    >
      {(focused) => (
        <span
          className={styles.watch}
          data-wide={isWideLayout || undefined}
          data-focused={focused || undefined}
          data-disabled={isBusy || !onPress || undefined}
          aria-busy={isBusy}
        >
          {isBusy ? <Spinner size={22} /> : <AppIcon glyph="play" size="1.6em" />}
          {label}
          {progress !== undefined && <ProgressBar fraction={progress} className={styles.progress} />}
        </span>
      )}
    </PressableSurface>
  );
}
