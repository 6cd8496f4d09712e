import { type ReactNode, use } from 'react';
import { TvMagnificationContext, useTvScaleFactor } from './tv_scale.ts';

/**
 * Enlarges all television lengths inside it. The default suits screens whose lengths are given for a width of
 * 960, such as the catalogue's; a factor of 1 returns to the usual size.
 */
export function TvMagnified({ factor = 4 / 3, children }: { factor?: number; children: ReactNode }) {
  const scale = (useTvScaleFactor() / use(TvMagnificationContext)) * factor;
  return (
    <TvMagnificationContext value={factor}>
      <div data-tv-scale style={{ display: 'contents', '--tv-scale': scale }}>
        {children}
      </div>
    </TvMagnificationContext>
  );
}
