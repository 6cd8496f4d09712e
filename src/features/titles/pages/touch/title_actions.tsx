import type { ReactNode } from 'react';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { TitleAction } from '../../parts/use_title_actions.ts';
import styles from './title_actions.module.css';

/** The main button with the other controls: below it on phones, and beside it in wide windows. */
export function TitleActions({
  primary,
  note,
  children,
}: {
  primary: ReactNode;
  /** A line about the main button. */
  note?: ReactNode;
  children: ReactNode;
}) {
  const { isWideLayout } = useLayoutMetrics();
  return (
    <div className={isWideLayout ? styles.wide : styles.phone}>
      {primary}
      <p className={styles.note}>{note}</p>
      <div className={styles.others}>{children}</div>
    </div>
  );
}

/** One of the other controls. Without `onPress` it is disabled. */
export const TitleActionButton = ({
  icon,
  label,
  onPress,
  isActive,
  isBusy = false,
  colour,
}: Omit<TitleAction, 'id'>) => (
  <button
    type="button"
    className={styles.action}
    style={isActive ? { color: colour } : undefined}
    disabled={!onPress}
    aria-pressed={isActive}
    aria-busy={isBusy}
    onClick={isBusy ? undefined : onPress}
  >
    <span className={styles.icon}>
      {isBusy ? <Spinner size={20} /> : <AppIcon glyph={icon} size="1em" />}
    </span>
    <span>{label}</span>
  </button>
);
