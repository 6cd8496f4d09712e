import { lightHaptic } from '#kit/motion/haptics.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './choice_card.module.css';
import { IconTile } from './link_row.tsx';

/** One option of a radio group. Tapping the selected card does nothing. */
export function ChoiceCard({
  icon,
  accent,
  title,
  detail,
  isDetailCode = false,
  isSelected,
  onSelect,
}: {
  icon: Glyph;
  accent: string;
  title: string;
  detail: string;
  /** Keeps the detail on one line, left to right. */
  isDetailCode?: boolean;
  isSelected: boolean;
  onSelect: () => void;
}) {
  const select = () => {
    if (isSelected) return;
    lightHaptic();
    onSelect();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: the whole card is the choice
    <button
      type="button"
      role="radio"
      aria-checked={isSelected}
      className={styles.card}
      style={{ '--accent': accent }}
      onClick={select}
    >
      <IconTile icon={icon} accent={accent} />
      <span className={styles.text}>
        {title}
        {detail && <small className={isDetailCode ? styles.code : undefined}>{detail}</small>}
      </span>
      <span className={styles.indicator}>
        <AppIcon glyph="check" size={16} />
      </span>
    </button>
  );
}
