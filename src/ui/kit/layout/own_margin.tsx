import type { ReactNode } from 'react';
import { LEAST_WIDE_MARGIN, PageMarginContext } from './layout_metrics.ts';

/** Stands beside another column of a wide page, and so begins at the margin of a narrower window. */
export const OwnMargin = ({ children }: { children: ReactNode }) => (
  <PageMarginContext value={LEAST_WIDE_MARGIN}>
    <div style={{ display: 'contents', '--page-margin': `${LEAST_WIDE_MARGIN}px` }}>{children}</div>
  </PageMarginContext>
);
