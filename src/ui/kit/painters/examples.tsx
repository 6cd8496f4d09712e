/*
 * Supplies the gallery's demos of the decorative painters. Painters that fill their parent are put
 * in a Canvas, which gives them a size, while shields and dots take their sizes as props. The
 * moving demo feeds one motion value to two painters, so both run on the same clock.
 */
import { animate, useMotionValue } from 'motion/react';
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react';
import type { Examples } from '../gallery/examples.ts';
import { LivePulseDot } from './live_pulse_dot.tsx';
import { MoodParticlePainter } from './mood_particles.tsx';
import { CrestShieldPainter, DecorativeBackdrop, PitchPainter, StripePainter } from './painters.tsx';
import { SPORTS_WITH_A_FIELD, SportFieldPainter } from './sport_field.tsx';

const line: CSSProperties = { display: 'flex', flexWrap: 'wrap', gap: 14, alignItems: 'center' };
/**
 * Positioned, so that absolutely placed children refer to this box; the hidden overflow cuts them
 * off at the rounded corners.
 */
const Canvas = ({
  width = 160,
  height = 100,
  children,
}: {
  width?: number | string;
  height?: number;
  children: ReactNode;
}) => (
  <div style={{ position: 'relative', width, height, overflow: 'hidden', borderRadius: 12 }}>{children}</div>
);

/**
 * Follows the table of fields, so a sport added there appears here by itself.
 */
const Fields = () => (
  <div style={line}>
    {SPORTS_WITH_A_FIELD.map((sport) => (
      <Canvas key={sport}>
        <SportFieldPainter sport={sport} />
      </Canvas>
    ))}
  </div>
);

/**
 * The small shield shows the thinnest outline: 28 / 26 is about 1.08, so the minimum of 1.2
 * applies, while a width of 72 gives about 2.77.
 */
const Shields = () => (
  <div style={line}>
    {['#1f4e9c', '#a5003f', '#0f7a55', '#2b3245'].map((colour) => (
      <CrestShieldPainter key={colour} colour={colour} width={72} />
    ))}
    <CrestShieldPainter colour="#b25e09" width={28} />
  </div>
);

const Pitch = () => (
  <Canvas width="100%" height={120}>
    <PitchPainter stripeWidth={22} circleRadius={20} />
  </Canvas>
);

function Moving() {
  const time = useMotionValue(0);
  // Built once in the state's initialiser, so the array keeps its identity and the painter need
  // not set itself up again. The values come from the index and are the same on each visit: index
  // 2 gives x 0.236, y 0.74 and size 2.5.
  const [particles] = useState(() =>
    Array.from({ length: 40 }, (_, index) => ({
      x: (index * 0.618) % 1,
      y: (index * 0.37) % 1,
      size: 0.5 + (index % 5),
      speed: 1,
      opacity: 0.45,
      glow: index % 3 === 0,
      phase: 1 + (index % 3),
    })),
  );
  useEffect(() => {
    // Runs evenly from 0 to 1 in 8 seconds, then starts over. The sparks do not jump at the
    // restart, because speed 1 and the phases 1 to 3 are whole numbers, so time 1 gives the same
    // picture as time 0.
    const running = animate(time, 1, { duration: 8, ease: 'linear', repeat: Number.POSITIVE_INFINITY });
    // The animation has no end of its own and would go on after the demo is gone.
    return () => running.stop();
  }, [time]);
  return (
    <Canvas width="100%" height={140}>
      <StripePainter value={time} />
      <MoodParticlePainter particles={particles} t={time} />
    </Canvas>
  );
}

const Live = () => (
  <div style={{ ...line, gap: 28, padding: 12 }}>
    <LivePulseDot size={8} />
    <LivePulseDot size={12} colour="#fff" />
  </div>
);

const Backdrop = () => (
  <Canvas width="100%" height={260}>
    <DecorativeBackdrop />
  </Canvas>
);

export default {
  LivePulseDot: Live,
  CrestShieldPainter: Shields,
  SportFieldPainter: Fields,
  PitchPainter: Pitch,
  'StripePainter and MoodParticlePainter': Moving,
  DecorativeBackdrop: Backdrop,
} satisfies Examples;
