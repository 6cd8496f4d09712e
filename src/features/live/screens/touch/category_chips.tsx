import { memo, useEffect, useRef } from 'react';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './category_chips.module.css';
import { type CategoryChoice, useCategoryChoices } from './category_choices.ts';

/** All categories in one row; the chosen one is always in view. */
export function CategoryChips() {
  const { choices, selectedId, select } = useCategoryChoices();
  const row = useRef<HTMLDivElement>(null);
  const shownId = useRef<string | null | undefined>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a change of the list can move the selected chip
  useEffect(() => {
    const isNewRow = shownId.current === undefined;
    const behavior = isNewRow || shownId.current === selectedId ? 'instant' : 'smooth';
    shownId.current = selectedId;
    const chip = row.current!.querySelector('[aria-pressed=true]');
    chip?.scrollIntoView({ behavior, inline: 'center', block: 'nearest' });
  }, [selectedId, choices]);
  return (
    <nav ref={row} className={styles.row}>
      {choices.map((choice) => (
        <Chip key={choice.id} choice={choice} isSelected={choice.id === selectedId} onSelect={select} />
      ))}
    </nav>
  );
}

/** Memoised, because there can be hundreds of chips. */
const Chip = memo(
  ({
    choice: { id, label, icon },
    isSelected,
    onSelect,
  }: {
    choice: CategoryChoice;
    isSelected: boolean;
    onSelect: (id: string | null) => void;
  }) => (
    <button
      type="button"
      className={styles.chip}
      aria-pressed={isSelected}
      onClick={() => {
        selectionHaptic();
        onSelect(id);
      }}
    >
      {icon && id !== null && <AppIcon glyph={icon} size={14} />}
      <bdi>{label}</bdi>
    </button>
  ),
);
