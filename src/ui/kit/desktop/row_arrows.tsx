import { useEffect, useReducer, useState } from 'react';
import { AppIcon } from '../theme/app_icon.tsx';
import styles from './row_arrows.module.css';
import { isRightToLeft, pinnedWidthOf, placeOf, sidewaysRowOf, turnPage } from './sideways_rows.ts';

/** Between the end of a row and the middle of its arrow. */
const INSET = 36;

/** Arrows at both ends of the row under the mouse. Every element that scrolls sideways has them. */
export function RowArrows() {
  const [row, setRow] = useState<HTMLElement | null>(null);
  useEffect(() => {
    const follow = ({ pointerType, target }: PointerEvent) => {
      const isArrow = target instanceof Element && target.closest(`.${styles.arrow}`);
      if (!isArrow) setRow(pointerType === 'mouse' ? sidewaysRowOf(target) : null);
    };
    const leave = () => setRow(null);
    addEventListener('pointerover', follow);
    document.documentElement.addEventListener('pointerleave', leave);
    return () => {
      removeEventListener('pointerover', follow);
      document.documentElement.removeEventListener('pointerleave', leave);
    };
  }, []);
  return row && <Arrows row={row} />;
}

function Arrows({ row }: { row: HTMLElement }) {
  const [, follow] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    addEventListener('scroll', follow, true);
    addEventListener('resize', follow);
    return () => {
      removeEventListener('scroll', follow, true);
      removeEventListener('resize', follow);
    };
  }, []);
  const { at, end } = placeOf(row);
  const { left, right, top, bottom } = row.getBoundingClientRect();
  const y = (Math.max(0, top) + Math.min(innerHeight, bottom)) / 2;
  const arrow = (step: 1 | -1) => {
    const isLeft = step > 0 === isRightToLeft(row);
    const inset = INSET + (step < 0 ? pinnedWidthOf(row) : 0);
    const x = isLeft ? Math.max(0, left) + inset : Math.min(innerWidth, right) - inset;
    if (!isInSight(row, x, y)) return null;
    return (
      <button
        type="button"
        // Keys and screen readers reach the items themselves.
        aria-hidden
        tabIndex={-1}
        className={styles.arrow}
        style={{ left: x, top: y }}
        onClick={() => turnPage(row, step)}
      >
        <AppIcon glyph={step < 0 ? 'chevronLeft' : 'chevronRight'} size={28} />
      </button>
    );
  };
  return (
    <>
      {at > 1 && arrow(-1)}
      {at < end - 1 && arrow(1)}
    </>
  );
}

/** False where a bar or a dialog covers the row. */
const isInSight = (row: Element, x: number, y: number) =>
  row.contains(
    document.elementsFromPoint(x, y).find((element) => !element.closest(`.${styles.arrow}`)) ?? null,
  );
