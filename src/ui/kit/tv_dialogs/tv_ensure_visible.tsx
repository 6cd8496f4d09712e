import { type ReactNode, useRef } from 'react';
import { EASE_OUT, ensureVisible } from '../focus/ensure_visible.ts';

/** Scrolls a focused descendant to slightly above the centre. */
export function TvEnsureVisible({ children }: { children: ReactNode }) {
  const root = useRef<HTMLDivElement>(null);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the element inside
    <div
      ref={root}
      data-scrolls-itself=""
      onFocus={() => ensureVisible(root.current!, { alignment: 0.4, durationMs: 150, ease: EASE_OUT })}
    >
      {children}
    </div>
  );
}
