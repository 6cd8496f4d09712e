import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { animateScroll } from '#kit/focus/ensure_visible.ts';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusList, useTvFocusSections } from '#kit/focus/tv_focus_list.tsx';
import { useKeyHints } from '#kit/focus/tv_key_hints.tsx';
import { TvChoiceChip } from '#kit/tv_dialogs/tv_rows.tsx';
import styles from './tv_chip_row.module.css';

export interface TvChip {
  readonly id: string;
  readonly label: string;
  readonly note?: string | null | undefined;
  readonly isSelected?: boolean;
  readonly isOutlined?: boolean;
  readonly onPress: (() => void) | undefined;
}

/** A row of versions or seasons. It keeps the selected chip in view, and the focus enters it there. */
export function TvChipRow({ section, chips }: { section: number; chips: readonly TvChip[] }) {
  const { t } = useTranslation();
  const node = useFocusNode();
  useKeyHints(node, [
    { keyLabel: 'OK', actionText: t('tvV2.detail.hintPickSeason') },
    { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') },
  ]);
  const sections = useTvFocusSections();
  const selectedAt = chips.findIndex(({ isSelected }) => isSelected);
  useEffect(() => {
    const chip = sections.sectionFocusNode(selectedAt).element?.getBoundingClientRect();
    const row = sections.view?.element;
    if (!chip || !row || sections.anySectionFocused) return;
    sections.currentIndex = selectedAt;
    const { left, width } = row.getBoundingClientRect();
    const offCentre = chip.left + chip.width / 2 - (left + width / 2);
    animateScroll(row, { left: row.scrollLeft + offCentre }, 150);
  }, [sections, selectedAt]);
  return (
    <TvFocusList
      section={section}
      sections={sections}
      sectionNode={node}
      itemCount={chips.length}
      className={styles.row}
    >
      {(nodeAt) =>
        chips.map(({ id, label, note, isSelected = false, isOutlined = false, onPress }, index) => (
          <TvChoiceChip
            key={id}
            label={label}
            count={note ?? undefined}
            selected={isSelected}
            outlined={isOutlined}
            focusNode={nodeAt(index)}
            onActivate={() => onPress?.()}
          />
        ))
      }
    </TvFocusList>
  );
}
