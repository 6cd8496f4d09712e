/*
 * Computes 31 sideways offsets once at load and plays them through the Web Animations API on the
 * element that holds the returned ref.
 */
import { useRef } from 'react';
import { animationsDisabled } from '#kit/motion/reduced_motion.ts';

const DURATION_MS = 500;
/**
 * `shown` is 0 at the first frame and about 1.001 at the last, so the offset is zero or almost
 * zero at both ends.
 */
const FRAMES = Array.from({ length: 31 }, (_, index) => {
  const shown = elasticOut(index / 30);
  return { translate: `${Math.sin(shown * 4 * Math.PI) * 8 * (1 - shown)}px` };
});

/** Shakes an element sideways to signal a refusal. A running shake is not restarted. */
export function useShake<Shaken extends HTMLElement>() {
  const element = useRef<Shaken>(null);
  const running = useRef<Animation>(undefined);
  const shake = () => {
    if (animationsDisabled() || running.current?.playState === 'running') return;
    running.current = element.current?.animate?.(FRAMES, DURATION_MS);
  };
  return [element, shake] as const;
}

function elasticOut(t: number) {
  const period = 0.4;
  return 2 ** (-10 * t) * Math.sin(((t - period / 4) * 2 * Math.PI) / period) + 1;
}
