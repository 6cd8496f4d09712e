import type { ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from './layout_metrics.ts';

/**
 * Keeps long lines and wide rows readable in large windows. `--beside` is the free space on either side. A
 * list reaches into it, so that it scrolls under a mouse that rests there.
 */
export function ContentWidthLimiter({
  wideMaximum = 1400,
  children,
}: {
  wideMaximum?: number;
  children: ReactNode;
}) {
  const { isTvDevice } = useKit().device;
  const { isCompactWidth, responsiveValue } = useLayoutMetrics();
  // The element is the same at all widths, so rotating a tablet does not remount the page.
  if (isCompactWidth || isTvDevice) return <div style={{ display: 'contents' }}>{children}</div>;
  const maxWidth = responsiveValue(undefined, 900, wideMaximum);
  const beside = { '--beside': `max(0px, (100vw - ${maxWidth}px) / 2)` };
  return (
    <div style={{ width: '100%', height: '100%', maxWidth, marginInline: 'auto', ...beside }}>{children}</div>
  );
}
