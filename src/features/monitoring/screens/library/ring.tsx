/*
 * Draws shares as coloured arcs over a faint full circle, using one dashed SVG circle for each
 * arc. The dash length sets the size of an arc and a negative offset moves it past those before
 * it. Tones serve as keys, so the arcs of one ring need different ones.
 */
import type { ReactNode } from 'react';
import styles from './library.module.css';

/** The gap between two arcs, as a percentage of the circle. */
const GAP = 0.64;

/** A ring of arcs that run clockwise from the top, with content in its centre. */
export function Ring({
  size,
  stroke,
  arcs,
  glows = false,
  children,
}: {
  size: number;
  stroke: number;
  arcs: readonly { share: number; tone: string }[];
  glows?: boolean;
  children: ReactNode;
}) {
  // An empty arc would still use up a gap.
  const drawn = arcs.filter(({ share }) => share > 0);
  const gap = drawn.length > 1 ? GAP : 0;
  // Shrinks the arcs to make room for the gaps. Three arcs leave 100 - 1.92 = 98.08, so a share of
  // 50 is drawn as 49.04 and the next arc starts at 49.68.
  const scale = (100 - drawn.length * gap) / 100;
  // A path length of 100 lets dashes be given in percent at any size. Half the stroke lies outside
  // the radius, hence the subtraction.
  const circle = { cx: size / 2, cy: size / 2, r: (size - stroke) / 2, pathLength: 100 };
  return (
    <div className={styles.ring} style={{ width: size, height: size }}>
      <svg viewBox={`0 0 ${size} ${size}`} fill="none" strokeWidth={stroke} aria-hidden="true">
        <circle {...circle} stroke="#ffffff0f" />
        {drawn.map(({ share, tone }, index) => (
          <circle
            key={tone}
            {...circle}
            stroke={tone}
            strokeLinecap={glows ? 'round' : 'butt'}
            strokeDasharray={`${share * scale} 100`}
            strokeDashoffset={
              -drawn.slice(0, index).reduce((start, arc) => start + arc.share * scale + gap, 0)
            }
            style={{ filter: glows ? `drop-shadow(0 0 8px ${tone}66)` : undefined }}
          />
        ))}
      </svg>
      {children}
    </div>
  );
}
