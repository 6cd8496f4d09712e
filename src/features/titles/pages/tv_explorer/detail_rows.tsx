/*
 * Draws the genres and the pill-shaped action buttons under a title on the explorer's detail
 * pages. The page puts buttons into the action row, and each button takes the fields of a
 * `TitleAction`, so an action can be spread straight into it.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { genreLabels } from '#features/metadata';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { TitleAction } from '../../parts/use_title_actions.ts';
import styles from './detail_rows.module.css';

/** The first three genres. */
export function DetailTagRow({ tags }: { tags: readonly (string | number)[] }) {
  const { t } = useTranslation();
  // The list is cut after the labels are made. Each label is its own React key, so the three that
  // are shown must differ.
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

/**
 * `primary` comes before the other buttons. A caller may pass false for it, which React draws as
 * nothing.
 */
export const DetailActionRow = ({ primary, children }: { primary?: ReactNode; children?: ReactNode }) => (
  <div className={styles.actions}>
    {primary}
    {children}
  </div>
);

/**
 * While busy, the button has no tap handler, so a second press cannot start the action again. The
 * spinner takes the icon's place and the label stays. False flags become undefined, which leaves
 * the data attribute out instead of writing "false".
 */
export const DetailActionButton = ({
  icon,
  label,
  isActive,
  isBusy = false,
  onPress,
}: Omit<TitleAction, 'id'>) => (
  <PressableSurface {...PILL} pressed={isActive} onTap={isBusy ? undefined : onPress}>
    {(focused) => (
      <span className={styles.pill} data-active={isActive || undefined} data-focused={focused || undefined}>
        {isBusy ? <Spinner size={20} /> : <AppIcon glyph={icon} size="1.35em" />}
        {label}
      </span>
    )}
  </PressableSurface>
);

/**
 * The button above may refer to this constant because it reads it only when it renders, after the
 * module has been evaluated.
 */
const PILL = { shape: 'button', showRing: false, cornerRadius: 999, scrollAlignment: 0.85 } as const;
