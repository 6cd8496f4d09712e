import { defaultRangeExtractor, type Range } from '@tanstack/react-virtual';
import type { TvFocusSections } from '../focus/focus_sections.ts';

/**
 * Renders the focused row and its neighbours as well as the visible rows, so that scrolling cannot unmount the focused
 * cell and the next arrow finds its target.
 */
export const withFocusedRow = (sections: TvFocusSections, columns: number) => (range: Range) => {
  const rows = defaultRangeExtractor(range);
  if (!sections.anySectionFocused) return rows;
  const focused = Math.floor(sections.currentIndex / columns);
  const near = [focused - 1, focused, focused + 1].filter((row) => row >= 0 && row < range.count);
  return [...new Set([...rows, ...near])].sort((one, other) => one - other);
};
