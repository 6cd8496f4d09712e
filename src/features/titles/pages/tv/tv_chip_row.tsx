/*
 * Renders a horizontal row of choice chips for the remote control and registers the key hints that
 * go with it. The list object from `useListFocus` is shared by the hints, the scrolling effect and
 * the rendered list. The effect moves the list's current index to the selected chip and centres
 * it, but only while the focus is elsewhere.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { animateScroll } from '#kit/focus/ensure_visible.ts';
import { TvFocusList, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { useKeyHints } from '#kit/focus/tv_key_hints.tsx';
import { TvChoiceChip } from '#kit/tv_dialogs/tv_rows.tsx';
import styles from './tv_chip_row.module.css';

export interface TvChip {
  readonly id: string;
  readonly label: string;
  readonly note?: string | null | undefined;
  readonly isSelected?: boolean;
  readonly isOutlined?: boolean;
  /**
   * The key must be given but may be undefined; the chip is then still drawn, and activating it
   * does nothing.
   */
  readonly onPress: (() => void) | undefined;
}

/** A row of versions or seasons. It keeps the selected chip in view, and the focus enters it there. */
export function TvChipRow({ chips }: { chips: readonly TvChip[] }) {
  const { t } = useTranslation();
  const list = useListFocus();
  useKeyHints(list, [
    { keyLabel: 'OK', actionText: t('tvV2.detail.hintPickSeason') },
    { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') },
  ]);
  // Is -1 when no chip is selected. The lookup in the effect then finds no item, and the row stays
  // where it is.
  const selectedAt = chips.findIndex(({ isSelected }) => isSelected);
  useEffect(() => {
    const chip = list.items[selectedAt]?.getBoundingClientRect();
    const row = list.element;
    // With the focus inside the row, moving the index or the scroll position would pull the viewer
    // away from the chip they are on.
    if (!chip || !row || list.hasFocus) return;
    list.currentIndex = selectedAt;
    const { left, width } = row.getBoundingClientRect();
    // The distance between the two centres. A row at 100 with width 800 has its centre at 500, and
    // a chip at 700 with width 100 has its centre at 750, so the row scrolls 250 further.
    const offCentre = chip.left + chip.width / 2 - (left + width / 2);
    animateScroll(row, { left: row.scrollLeft + offCentre }, 150);
  }, [list, selectedAt]);
  return (
    <TvFocusList focus={list} className={styles.row}>
      {chips.map(({ id, label, note, isSelected = false, isOutlined = false, onPress }) => (
        <TvChoiceChip
          key={id}
          label={label}
          count={note ?? undefined}
          selected={isSelected}
          outlined={isOutlined}
          onActivate={() => onPress?.()}
        />
      ))}
    </TvFocusList>
  );
}
