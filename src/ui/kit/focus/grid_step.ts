interface GridStep {
  index: number;
  columns: number;
  itemCount: number;
  /** 1 in reading direction, -1 against it, 0 for no horizontal movement. */
  across: number;
  down: number;
}

/** Returns the index that an arrow moves to, or null if it leaves the grid. */
export function gridStep({ index, columns, itemCount, across, down }: GridStep) {
  if (across) {
    const next = index + across;
    const isSameRow = Math.floor(next / columns) === Math.floor(index / columns);
    return isSameRow && next < itemCount ? next : null;
  }
  const next = index + down * columns;
  if (!down || next < 0) return null;
  if (next < itemCount) return next;
  // The last row can be shorter than the one above.
  const isLastRow = Math.floor(index / columns) === Math.floor((itemCount - 1) / columns);
  return isLastRow ? null : itemCount - 1;
}
