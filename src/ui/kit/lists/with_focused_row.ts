import { defaultRangeExtractor, type Range } from '@tanstack/react-virtual';
import type { TvFocusSections } from '../focus/focus_sections.ts';

/**
 * Renders the focused row and its neighbours as well as the visible rows, so that scrolling cannot unmount the focused
 * cell and the next arrow finds its target. The same holds for a row that is about to be focused: an earlier scroll
 * animation may move the list away from it again.
 */
export const withFocusedRow = (sections: TvFocusSections, columns: number) => (range: Range) => {
  const rows = defaultRangeExtractor(range);
  if (!sections.anySectionFocused && !sections.isAwaitingItem) return rows;
  const focused = Math.floor(sections.currentIndex / columns);
  const near = [focused - 1, focused, focused + 1].filter((row) => row >= 0 && row < range.count);
  return [...new Set([...rows, ...near])].sort((one, other) => one - other);
};
