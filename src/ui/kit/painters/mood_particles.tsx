/*
 * Paints all particles on one canvas whenever the motion value changes, without a React render for
 * each frame. `particleAt` works out one particle's state from the time alone, and `paint` clears
 * the canvas and draws the whole frame from it. A change of size takes the same path, after the
 * canvas has been fitted.
 */
import { type MotionValue, useMotionValueEvent } from 'motion/react';
import { useCallback, useLayoutEffect, useRef } from 'react';
import { AppTheme } from '../theme/app_theme.ts';
import styles from './painters.module.css';

/** `x` and `y` are fractions of the page. */
export interface MoodParticle {
  x: number;
  y: number;
  /** The radius. */
  size: number;
  /**
   * Page heights risen while the time goes from 0 to 1. A whole number makes the end meet the
   * start.
   */
  speed: number;
  /**
   * The peak: the drawn value swings between half of it and all of it, so 0.45 gives 0.225 to
   * 0.45.
   */
  opacity: number;
  glow: boolean;
  /**
   * Multiplies the time, so it is the number of brightness cycles in one run, not an offset.
   */
  phase: number;
}

/** Where a particle is, and how bright, at the time `t` from 0 to 1. */
export function particleAt({ x, y, speed, opacity, phase }: MoodParticle, t: number) {
  // The remainder keeps the sign of its left side, so a particle past the top comes out negative
  // and is moved back in from the bottom. With y 0.2, speed 1 and t 0.5 it is -0.3, which becomes
  // 0.7.
  const risen = (y - t * speed) % 1;
  return {
    x,
    y: risen < 0 ? risen + 1 : risen,
    alpha: opacity * (0.5 + 0.5 * ((Math.sin(2 * Math.PI * t * phase) + 1) / 2)),
  };
}

/** Sparks that rise over the whole page. */
export function MoodParticlePainter({
  particles,
  t,
}: {
  particles: readonly MoodParticle[];
  t: MotionValue<number>;
}) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // A new `particles` array makes a new `paint` and with it a new observer, so callers should keep
  // the array stable.
  const paint = useCallback(
    (now: number) => {
      const context = canvas.current?.getContext('2d');
      if (!context) return;
      const { clientWidth, clientHeight } = context.canvas;
      const ratio = devicePixelRatio;
      // Replaces the transform instead of adding to it, so repeated frames do not scale up.
      // Everything after it is in CSS pixels.
      context.setTransform(ratio, 0, 0, ratio, 0, 0);
      context.clearRect(0, 0, clientWidth, clientHeight);
      for (const particle of particles) {
        const { x, y, alpha } = particleAt(particle, now);
        context.globalAlpha = alpha;
        context.fillStyle = particle.glow ? AppTheme.favouriteColour : AppTheme.accentColour;
        context.beginPath();
        context.arc(x * clientWidth, y * clientHeight, particle.size, 0, 2 * Math.PI);
        context.fill();
      }
    },
    [particles],
  );
  useMotionValueEvent(t, 'change', paint);
  useLayoutEffect(() => {
    const element = canvas.current!;
    const fit = () => {
      // Setting the size empties the canvas, hence the repaint at the current time right after.
      element.width = element.clientWidth * devicePixelRatio;
      element.height = element.clientHeight * devicePixelRatio;
      paint(t.get());
    };
    // An observer also reports once when it starts to observe, which does the first fitting and
    // painting.
    const sizes = new ResizeObserver(fit);
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [paint, t]);
  return (
    <div className={styles.moving} aria-hidden>
      <canvas ref={canvas} className={styles.whole} />
    </div>
  );
}
