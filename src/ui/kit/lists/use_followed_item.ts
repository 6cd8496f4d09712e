import { useLayoutEffect } from 'react';
import { followFocused } from '../focus/ensure_visible.ts';
import type { VirtualListFocus } from '../focus/virtual_list_focus.ts';

/** The list scrolls with its focused item when that gets another place. */
export function useFollowedItem(focus: VirtualListFocus, onFocusChange?: (index: number) => void) {
  useLayoutEffect(() => {
    if (!focus.takeMove()) return;
    followFocused();
    onFocusChange?.(focus.currentIndex);
  });
}
