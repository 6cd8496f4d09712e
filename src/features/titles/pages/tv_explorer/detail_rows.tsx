import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { type NewBookmark, useWatchLater } from '#features/library';
import { genreLabels } from '#features/metadata';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import type { WatchButtonState } from '../../data/watch_labels.ts';
import { ProgressBar } from '../../parts/sections.tsx';
import styles from './detail_rows.module.css';

/** The first three genres. */
export function DetailTagRow({ tags }: { tags: readonly (string | number)[] }) {
  const { t } = useTranslation();
  return (
    <ul className={styles.tags}>
      {genreLabels(t, tags)
        .slice(0, 3)
        .map((label) => (
          <li key={label}>{label}</li>
        ))}
    </ul>
  );
}

export const DetailActionRow = ({ primary, children }: { primary?: ReactNode; children?: ReactNode }) => (
  <div className={styles.actions}>
    {primary}
    {children}
  </div>
);

export const DetailActionButton = ({
  glyph,
  label,
  active,
  busy = false,
  autofocus = false,
  onPress,
}: {
  glyph: Glyph;
  label: string;
  /** The state of a toggle. */
  active?: boolean | undefined;
  busy?: boolean;
  autofocus?: boolean;
  onPress: (() => void) | undefined;
}) => (
  <PressableSurface {...PILL} pressed={active} autofocus={autofocus} onTap={busy ? undefined : onPress}>
    {(focused) => (
      <span className={styles.pill} data-active={active || undefined} data-focused={focused || undefined}>
        {busy ? <Spinner size={20} /> : <AppIcon glyph={glyph} size="1.35em" />}
        {label}
      </span>
    )}
  </PressableSurface>
);

const PILL = { shape: 'button', showRing: false, cornerRadius: 999, scrollAlignment: 0.85 } as const;

export function BookmarkToggleButton({ bookmark }: { bookmark: NewBookmark | null }) {
  const { t } = useTranslation();
  const { isBookmarked, toggleWatchLater } = useWatchLater(bookmark);
  return (
    <DetailActionButton
      glyph={isBookmarked ? 'watchLaterOn' : 'watchLaterOff'}
      label={t(isBookmarked ? 'playerControls.saved' : 'bookmark.add')}
      active={isBookmarked}
      onPress={() => void toggleWatchLater()}
    />
  );
}

/** The main button. `movieWatchState` and `seriesWatchState` give its label and progress. */
export const WatchButton = ({
  label,
  progress,
  busy = false,
  onPress,
}: WatchButtonState & { busy?: boolean; onPress: (() => void) | undefined }) => (
  <PressableSurface {...PILL} autofocus onTap={busy ? undefined : onPress}>
    {(focused) => (
      <span className={`${styles.pill} ${styles.watch}`} data-focused={focused || undefined} aria-busy={busy}>
        {busy ? <Spinner size={22} /> : <AppIcon glyph="play" size="1.5em" />}
        {label}
        {progress !== undefined && <ProgressBar fraction={progress} className={styles.progress} />}
      </span>
    )}
  </PressableSurface>
);
