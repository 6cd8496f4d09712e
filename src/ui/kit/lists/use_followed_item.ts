import { useLayoutEffect } from 'react';
import { followFocused } from '../focus/ensure_visible.ts';
import type { VirtualListFocus } from '../focus/virtual_list_focus.ts';
import type { SeenItems } from './seen_items.ts';

interface FollowOptions {
  onFocusChange?: ((index: number) => void) | undefined;
  /** While the viewer has not moved, the first item has the focus, whichever that is. */
  seen?: SeenItems | undefined;
}

/** The list scrolls with its focused item when that gets another place. */
export function useFollowedItem(focus: VirtualListFocus, { onFocusChange, seen }: FollowOptions = {}) {
  useLayoutEffect(() => {
    if (!focus.takeMove()) return;
    if (seen && !seen.hasMoved) return focus.focusItem(0);
    followFocused();
    onFocusChange?.(focus.currentIndex);
  });
}
