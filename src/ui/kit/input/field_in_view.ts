import { type RefObject, useEffect } from 'react';

/** Keeps the focused field visible, and clear of fixed buttons, when the keyboard shrinks the page. */
export function useFieldInView(field: RefObject<HTMLInputElement | null>) {
  useEffect(() => {
    const view = globalThis.visualViewport;
    // Waits until the page has been resized.
    const show = () =>
      requestAnimationFrame(() => {
        if (document.activeElement === field.current) field.current?.scrollIntoView({ block: 'nearest' });
      });
    window.addEventListener('resize', show);
    view?.addEventListener('resize', show);
    return () => {
      window.removeEventListener('resize', show);
      view?.removeEventListener('resize', show);
    };
  }, [field]);
}
