/*
 * Provides the frame of a player sheet and a row for choosing one option in it. The frame adapts
 * to its surroundings, while the row holds no state and reports a press to its parent.
 */
import type { ReactNode } from 'react';
import { OptionRow } from '#kit/controls/choices.tsx';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './controls_sheet.module.css';

/** A bottom sheet over the player, with a title and a list of options. */
export function ControlsSheet({
  glyph,
  title,
  children,
}: {
  glyph: Glyph;
  title: string;
  children: ReactNode;
}) {
  // Inside an app sheet the handle is left out, and the attribute lets the styles differ.
  const isInDialog = useIsInsideAppSheet();
  return (
    <section className={styles.sheet} data-in-dialog={isInDialog || undefined} aria-label={title}>
      {!isInDialog && <i className={styles.handle} />}
      <h2>
        <AppIcon glyph={glyph} size={20} colour="var(--accent-colour)" />
        {title}
      </h2>
      <div className={styles.content}>{children}</div>
    </section>
  );
}

/**
 * The parent decides which row is chosen: pressing calls onChoose, and the tick appears once
 * isChosen comes back true.
 */
export const AspectOptionChip = ({
  label,
  isChosen,
  onChoose,
}: {
  label: string;
  isChosen: boolean;
  onChoose: () => void;
}) => (
  <OptionRow
    label={label}
    pressed={isChosen}
    onPress={onChoose}
    icon={isChosen ? 'checkCircle' : 'categoryNotScanned'}
    iconColour={isChosen ? 'var(--accent-colour)' : '#ffffff66'}
  />
);
