import { easeOut } from 'motion/react';
import type { ReactNode } from 'react';
import { ensureVisible } from '../focus/ensure_visible.ts';

/** Scrolls a focused descendant to slightly above the centre. */
export function TvEnsureVisible({ children }: { children: ReactNode }) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the element inside
    <div
      data-scrolls-itself=""
      onFocus={({ currentTarget }) =>
        ensureVisible(currentTarget, { alignment: 0.4, durationMs: 150, ease: easeOut })
      }
    >
      {children}
    </div>
  );
}
