import type { Range } from '@tanstack/react-virtual';
import { useLayoutEffect } from 'react';
import { showFocused } from '../focus/ensure_visible.ts';
import type { VirtualListFocus } from '../focus/virtual_list_focus.ts';

/** The list scrolls with its focused item when that gets another place, unless the viewer has scrolled away from it. */
export function useFollowedItem(
  focus: VirtualListFocus,
  rows: Pick<Range, 'startIndex' | 'endIndex'> | null,
  columns: number,
  onFocusChange?: (index: number) => void,
) {
  useLayoutEffect(() => {
    const from = focus.takeMove();
    if (from === null || !rows) return;
    const { currentIndex } = focus;
    const row = Math.floor(from / columns);
    const { element } = focus.nodeAt(currentIndex);
    if (element && row >= rows.startIndex && row <= rows.endIndex) showFocused(element);
    onFocusChange?.(currentIndex);
  });
}
