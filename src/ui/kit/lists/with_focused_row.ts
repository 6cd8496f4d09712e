import { defaultRangeExtractor, type Range } from '@tanstack/react-virtual';
import type { VirtualListFocus } from '../focus/virtual_list_focus.ts';

/**
 * Renders the focused row and its neighbours as well as the visible rows, so that scrolling cannot unmount
 * the focused cell and the next arrow finds its target. The same holds for a row that is about to be focused:
 * an earlier scroll animation may move the list away from it again.
 */
export const withFocusedRow = (focus: VirtualListFocus, columns: number) => (range: Range) => {
  const rows = defaultRangeExtractor(range);
  if (!focus.hasFocus && !focus.isAwaitingItem && !focus.isFollowing) return rows;
  const focused = Math.floor(focus.currentIndex / columns);
  const near = [focused - 1, focused, focused + 1].filter((row) => row >= 0 && row < range.count);
  return [...new Set([...rows, ...near])].sort((one, other) => one - other);
};
