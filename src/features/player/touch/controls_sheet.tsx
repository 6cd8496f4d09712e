import type { ReactNode } from 'react';
import { OptionRow } from '#kit/controls/choices.tsx';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './controls_sheet.module.css';

/** What comes from below over the player: its name, and something to choose. */
export function ControlsSheet({
  glyph,
  title,
  children,
}: {
  glyph: Glyph;
  title: string;
  children: ReactNode;
}) {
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

export const ChoiceRow = ({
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
