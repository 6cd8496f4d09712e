import type { ReactNode } from 'react';
import { TvFocusList } from '../focus/tv_focus_list.tsx';
import { tvScaled } from '../layout/tv_scale.ts';

/** A grid of two columns. The focus can leave sideways only from the first. */
export const TvTwoColumnGrid = ({
  columnGap,
  rowGap,
  children,
}: {
  columnGap: number;
  rowGap: number;
  children: ReactNode;
}) => (
  <TvFocusList
    columns={2}
    style={{
      display: 'grid',
      gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
      gap: `${tvScaled(rowGap)} ${tvScaled(columnGap)}`,
    }}
  >
    {children}
  </TvFocusList>
);
