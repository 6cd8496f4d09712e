import type { ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from './layout_metrics.ts';

/** Keeps long lines and wide rows readable in large windows. */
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
  return <div style={{ width: '100%', height: '100%', maxWidth, marginInline: 'auto' }}>{children}</div>;
}
