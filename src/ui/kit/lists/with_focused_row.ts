import { defaultRangeExtractor, type Range } from '@tanstack/react-virtual';
import type { TvFocusSections } from '../focus/focus_sections.ts';

/**
 * The rows in view, and the focused one with its neighbours wherever they are: the focus must not go when somebody
 * scrolls, and the next arrow should find its cell drawn.
 */
export const withFocusedRow = (sections: TvFocusSections, columns: number) => (range: Range) => {
  const rows = defaultRangeExtractor(range);
  if (!sections.anySectionFocused) return rows;
  const focused = Math.floor(sections.currentIndex / columns);
  const near = [focused - 1, focused, focused + 1].filter((row) => row >= 0 && row < range.count);
  return [...new Set([...rows, ...near])].sort((one, other) => one - other);
};
