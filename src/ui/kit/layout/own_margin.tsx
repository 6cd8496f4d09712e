import type { ReactNode } from 'react';
import { LEAST_WIDE_MARGIN, PageMarginContext, useLayoutMetrics } from './layout_metrics.ts';

/** Stands beside another column of a wide page, and so begins at the margin of a narrower window. */
export function OwnMargin({ children }: { children: ReactNode }) {
  const { isCompactWidth } = useLayoutMetrics();
  const margin = isCompactWidth ? undefined : `${LEAST_WIDE_MARGIN}px`;
  return (
    <PageMarginContext value={LEAST_WIDE_MARGIN}>
      <div style={{ display: 'contents', '--page-margin': margin }}>{children}</div>
    </PageMarginContext>
  );
}
