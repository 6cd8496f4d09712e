import { type ReactNode, useLayoutEffect, useRef } from 'react';

/**
 * A page or dialog that keeps focus and keys to itself while it is on top. When it goes, or one above it closes,
 * the focus is where it was.
 */
export function FocusScope({ isOnTop, children }: { isOnTop: boolean; children: ReactNode }) {
  const element = useRef<HTMLDivElement>(null);
  const last = useRef<HTMLElement | null>(null);
  useLayoutEffect(() => {
    if (!isOnTop) return;
    last.current?.focus({ preventScroll: true });
    return () => {
      const focused = document.activeElement;
      if (focused instanceof HTMLElement && element.current?.contains(focused)) last.current = focused;
    };
  }, [isOnTop]);
  return (
    <div ref={element} inert={!isOnTop} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
