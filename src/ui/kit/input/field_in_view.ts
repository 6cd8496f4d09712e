import { type RefObject, useEffect } from 'react';

/** A keyboard that opens makes the page lower: the field that is written in stays in view, above fixed buttons too. */
export function useFieldInView(field: RefObject<HTMLInputElement | null>) {
  useEffect(() => {
    const view = globalThis.visualViewport;
    // The page takes its new form first.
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
