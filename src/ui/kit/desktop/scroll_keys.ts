import { useEffect } from 'react';
import { pageAround } from './sideways_rows.ts';

const PAGE = 0.85;
/** The way of each key: to an end, or by a part of what is in view. */
const KEYS: Readonly<Record<string, number>> = {
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
  PageUp: -PAGE,
  PageDown: PAGE,
  ' ': PAGE,
  ArrowUp: -0.08,
  ArrowDown: 0.08,
};
const OWN_KEYS =
  'input, textarea, select, [contenteditable], [role="slider"], [role^="menu"], [role="radio"]';

/**
 * Lets the keys that scroll a document move the page in the middle of the window. The browser itself only
 * moves what holds the focus, which after opening a page or a tab is nothing that scrolls.
 */
export function useScrollKeys() {
  useEffect(() => {
    const scroll = (event: KeyboardEvent) => {
      const { key, target, defaultPrevented, shiftKey, ctrlKey, altKey, metaKey } = event;
      const way = KEYS[key];
      if (way === undefined || defaultPrevented || ctrlKey || altKey || metaKey) return;
      if (!(target instanceof Element) || target.closest(OWN_KEYS) || pageAround(target)) return;
      // Space presses a button. The frame of a page has a role, too, but is none.
      if (key === ' ' && target.closest('button, a, [role]:not([role="region"], [role="dialog"])')) return;
      const page = pageAround(document.elementFromPoint(innerWidth / 2, innerHeight / 2));
      if (!page) return;
      event.preventDefault();
      const step = way * page.clientHeight * (shiftKey && key === ' ' ? -1 : 1);
      const top = Math.min(page.scrollHeight, Math.max(0, page.scrollTop + step));
      const isStill = document.documentElement.dataset.motion === 'off';
      page.scrollTo({ top, behavior: isStill ? 'instant' : 'smooth' });
    };
    addEventListener('keydown', scroll);
    return () => removeEventListener('keydown', scroll);
  }, []);
}
