/*
 * Draws shields, pitches, stripes and backdrops as SVG or styled elements that are hidden from
 * screen readers. Proportions are worked out from the props, with minimum line widths so that
 * small sizes stay visible. StripePainter follows a motion value, which moves its element without
 * a React render.
 */
import { type MotionValue, motion, useTransform } from 'motion/react';
import { useId } from 'react';
import styles from './painters.module.css';

/** The shield behind the initials of a team without a crest. */
export function CrestShieldPainter({
  colour,
  width,
  height = width,
}: {
  colour: string;
  width: number;
  height?: number;
}) {
  // `url(#…)` searches the whole document, so each shield needs an id of its own; with a shared
  // one, shields could take each other's colour.
  const gradient = useId();
  // Turns fractions of the shield into view box units: at 72 by 72, (0.5, 0.04) becomes "36 2.88".
  const at = (x: number, y: number) => `${x * width} ${y * height}`;
  // Runs clockwise from the middle of the top, down the right side to the tip and up the left. The
  // two sides mirror each other, so their x values add up to 1, as 0.88 and 0.12 do; change them
  // in pairs.
  const path = `M${at(0.5, 0.04)} L${at(0.88, 0.16)} L${at(0.86, 0.52)} Q${at(0.82, 0.82)} ${at(0.5, 0.96)} Q${at(0.18, 0.82)} ${at(0.14, 0.52)} L${at(0.12, 0.16)} Z`;
  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      style={{ width, height, filter: `drop-shadow(0 ${height * 0.03}px ${height * 0.04}px #00000073)` }}
      aria-hidden
    >
      <linearGradient id={gradient} x1="0" y1="0" x2="1" y2="1">
        <stop style={{ stopColor: `color-mix(in srgb, #fff 22%, ${colour})` }} />
        <stop offset="1" style={{ stopColor: colour }} />
      </linearGradient>
      <path d={path} fill={`url(#${gradient})`} stroke="#ffffffd9" strokeWidth={Math.max(1.2, width / 26)} />
    </svg>
  );
}

/** Covers its parent, which must be positioned. */
export const DashedBorderPainter = ({ colour }: { colour: string }) => (
  <svg className={styles.dashed} aria-hidden>
    <rect width="100%" height="100%" rx="14" stroke={colour} />
  </svg>
);

/** Striped grass with a football pitch's centre markings. It fills its parent. */
export function PitchPainter({ stripeWidth, circleRadius }: { stripeWidth: number; circleRadius: number }) {
  // The pattern tile holds one stripe of each green, so a stripe width of 22 repeats every 44 px.
  // User space units keep that width whatever the size of the parent.
  const stripes = useId();
  // Radius 20 gives about 2.22; below 13.5 the minimum of 1.5 applies. Half of it is added to the
  // circle's radius because a stroke is centred on its path, so the clear space inside is exactly
  // `circleRadius`.
  const stroke = Math.max(1.5, circleRadius / 9);
  return (
    <svg className={styles.whole} aria-hidden>
      <pattern id={stripes} width={stripeWidth * 2} height="1" patternUnits="userSpaceOnUse">
        <rect width={stripeWidth} height="1" fill="#2e7d46" />
        <rect x={stripeWidth} width={stripeWidth} height="1" fill="#2a7240" />
      </pattern>
      <rect width="100%" height="100%" fill={`url(#${stripes})`} />
      <g fill="none" stroke="#ffffff80" strokeWidth={stroke}>
        <line x1="50%" x2="50%" y2="100%" />
        <circle cx="50%" cy="50%" r={circleRadius + stroke / 2} />
      </g>
    </svg>
  );
}

/** Stripes that shift by one position as `value` goes from 0 to 1. */
export function StripePainter({ value }: { value: MotionValue<number> }) {
  // In pixels: a value of 0.5 puts the stripes 15 px to the right.
  const x = useTransform(value, (passed) => passed * 30);
  return (
    <div className={styles.moving} aria-hidden>
      <motion.div className={styles.stripes} style={{ x }} />
    </div>
  );
}

/** The background of the television's set-up pages. */
export const DecorativeBackdrop = () => (
  <div className={styles.backdrop} aria-hidden>
    <svg viewBox="0 0 1280 720" preserveAspectRatio="xMidYMid slice" aria-hidden>
      {[180, 300, 420, 540, 660].map((radius) => (
        <circle key={radius} cx="1180" cy="640" r={radius} />
      ))}
      {[140, 260, 380].map((radius) => (
        <circle key={radius} cx="90" cy="40" r={radius} />
      ))}
    </svg>
  </div>
);
