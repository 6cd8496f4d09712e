/*
 * Shifts the page up while the calling component is mounted, by just enough to lift the field
 * clear of the on-screen keyboard, and puts it back on unmount.
 */
import { useLayoutEffect } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';

const GAP = 24;

/** While a keyboard is open the page makes room: the field stays visible above it. */
export function useRoomAbove(field: FocusNode) {
  useLayoutEffect(() => {
    const page = field.element?.closest<HTMLElement>('body > *');
    const keyboard = document.querySelector('body > [data-keyboard]');
    if (!page || !keyboard || !field.element) return;
    const top = innerHeight - (keyboard as HTMLElement).offsetHeight;
    // With a window height of 1080 and a keyboard of 400, `top` is 680. A field that ends at 700
    // is covered by 700 + 24 - 680 = 44 pixels.
    const covered = field.element.getBoundingClientRect().bottom + GAP - top;
    if (covered <= 0) return;
    page.style.transition = 'translate 180ms var(--ease-out-cubic)';
    page.style.translate = `0 ${-covered}px`;
    return () => {
      page.style.translate = '';
    };
  }, [field]);
}
