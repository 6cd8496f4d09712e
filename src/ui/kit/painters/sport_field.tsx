/*
 * Draws a sport's field as an SVG in three layers: the ground, four shaded bands and the lines.
 * The group around the lines sets no fill and a thin translucent white stroke, so a row of the
 * table gives only shapes and names an attribute just where it differs, as the ice hockey lines
 * do. Coordinates refer to the 160 by 100 view box. `slice` keeps the proportions and crops what
 * is too much: a square place of 100 by 100 shows only x from 30 to 130, so lines near the sides
 * are cut off there.
 */
import type { ReactNode } from 'react';
import styles from './painters.module.css';

/** Ground and lines of each field, from above, on 160 × 100. */
const FIELDS: Record<string, { ground: string; shade: string; lines: ReactNode }> = {
  football: {
    ground: '#2e7d46',
    shade: '#2a7240',
    lines: (
      <>
        <path d="M8 8h144v84H8zM80 8v84M8 28h22v44H8M152 28h-22v44h22M8 39h9v22H8M152 39h-9v22h9" />
        <circle cx="80" cy="50" r="13" />
      </>
    ),
  },
  basketball: {
    ground: '#b9783f',
    shade: '#b07039',
    lines: (
      <>
        <path d="M8 8h144v84H8zM80 8v84M8 36h26v28H8M152 36h-26v28h26M8 16h12a34 34 0 0 1 0 68H8M152 16h-12a34 34 0 0 0 0 68h12" />
        <circle cx="80" cy="50" r="10" />
      </>
    ),
  },
  handball: {
    ground: '#2f6f9f',
    shade: '#2b6692',
    lines: (
      <path d="M8 8h144v84H8zM80 8v84M8 22a26 28 0 0 1 26 28 26 28 0 0 1-26 28M152 22a26 28 0 0 0-26 28 26 28 0 0 0 26 28" />
    ),
  },
  volleyball: {
    ground: '#c9824a',
    shade: '#c17a43',
    lines: <path d="M18 14h124v72H18zM80 6v88M59 14v72M101 14v72" />,
  },
  tennis: {
    ground: '#2c5f8a',
    shade: '#2c5f8a',
    lines: <path d="M14 14h132v72H14zM14 24h132M14 76h132M46 24v52M114 24v52M46 50h68M80 8v84" />,
  },
  rugby: {
    ground: '#357a3f',
    shade: '#30703a',
    lines: <path d="M8 8h144v84H8zM22 8v84M138 8v84M80 8v84M50 8v84M110 8v84M22 42v16M138 42v16" />,
  },
  american_football: {
    ground: '#2f6f3c',
    shade: '#2a6537',
    lines: (
      <path d="M6 8h148v84H6zM20 8v84M32 8v84M44 8v84M56 8v84M68 8v84M80 8v84M92 8v84M104 8v84M116 8v84M128 8v84M140 8v84M20 38h120M20 62h120" />
    ),
  },
  ice_hockey: {
    ground: '#c3dcec',
    shade: '#bad5e7',
    lines: (
      <>
        <rect x="8" y="8" width="144" height="84" rx="24" stroke="#33516b" />
        <path d="M80 8v84" stroke="#d64550" />
        <path d="M58 8v84M102 8v84" stroke="#2f6fc4" />
        <circle cx="80" cy="50" r="11" stroke="#2f6fc4" />
      </>
    ),
  },
  baseball: {
    ground: '#37803f',
    shade: '#327639',
    lines: (
      <>
        <path d="M80 90 46 56l34-34 34 34z" fill="#b27a48" />
        <path d="M80 90 12 22M80 90l68-68M20 30a85 85 0 0 1 120 0" />
      </>
    ),
  },
  cricket: {
    ground: '#3b8544',
    shade: '#367b3e',
    lines: (
      <>
        <ellipse cx="80" cy="50" rx="70" ry="42" />
        <rect x="54" y="43" width="52" height="14" fill="#c6a46c" />
      </>
    ),
  },
  golf: {
    ground: '#3a8a4a',
    shade: '#358143',
    lines: (
      <>
        <path d="M96 30c26-10 48 6 44 26s-34 26-52 14-18-30 8-40z" fill="#5db56b" stroke="none" />
        <path d="M116 52V22l16 6-16 6" />
      </>
    ),
  },
  motorsport: {
    ground: '#2b313b',
    shade: '#272d36',
    lines: (
      <>
        <path
          d="M30 78c-18-6-16-34 2-36s22-26 46-26 30 12 48 14 26 18 16 30-26 2-36 12-20 14-34 8-28 2-42-2z"
          stroke="#59616e"
          strokeWidth="9"
        />
        <path
          d="M30 78c-18-6-16-34 2-36s22-26 46-26 30 12 48 14 26 18 16 30-26 2-36 12-20 14-34 8-28 2-42-2z"
          strokeDasharray="5 5"
        />
      </>
    ),
  },
  cycling: {
    ground: '#3a4150',
    shade: '#363d4b',
    lines: <path d="M0 84 34 52l22 14 38-44 26 30 14-10 26 26M0 94h160" />,
  },
  combat: {
    ground: '#3c2530',
    shade: '#38222d',
    lines: <path d="M58 8h44l32 26v32l-32 26H58L26 66V34zM62 18h36l26 21v22L98 82H62L36 61V39z" />,
  },
};
/**
 * Band positions in steps of 20 units: they start at x 0, 40, 80 and 120, and the plain ground
 * shows in the equally wide gaps between them. A row whose shade equals its ground, like tennis,
 * shows no bands.
 */
const STRIPES = [0, 2, 4, 6];

/** The field that a sport is played on; fills its place. An unknown sport gets a football pitch. */
export function SportFieldPainter({ sport }: { sport: string }) {
  // The own-key test keeps out names that every object inherits: a plain lookup of "constructor"
  // would find a function, and the colours and lines would be undefined. The football row must
  // stay in the table, since the fallback depends on it and the `!` hides its absence from the
  // type checker.
  const { ground, shade, lines } = (Object.hasOwn(FIELDS, sport) && FIELDS[sport]) || FIELDS.football!;
  return (
    <svg className={styles.whole} viewBox="0 0 160 100" preserveAspectRatio="xMidYMid slice" aria-hidden>
      <rect width="160" height="100" fill={ground} />
      {STRIPES.map((stripe) => (
        <rect key={stripe} x={stripe * 20} width="20" height="100" fill={shade} />
      ))}
      <g fill="none" stroke="#ffffff80" strokeWidth="1.4" strokeLinejoin="round">
        {lines}
      </g>
    </svg>
  );
}
/**
 * In the order of the table. A sport that is not listed still gets a picture, the football pitch,
 * so use this list to tell whether a sport has a field of its own.
 */
export const SPORTS_WITH_A_FIELD = Object.keys(FIELDS);
