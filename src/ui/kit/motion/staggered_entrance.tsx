import { cubicBezier, type MotionValue, motion, useTransform } from 'motion/react';
import type { ReactNode } from 'react';
import { EASE_OUT_CUBIC } from './curves.ts';

const easeOutCubic = cubicBezier(...EASE_OUT_CUBIC);

/**
 * Rows that come in one after the other. `controller` runs from 0 to 1 and is shared by all of them:
 * `const controller = useMotionValue(0)`, then `animate(controller, 1, { duration: 0.8, ease: 'linear' })`.
 */
export function StaggeredEntrance({
  controller,
  index,
  children,
}: {
  controller: MotionValue<number>;
  index: number;
  children: ReactNode;
}) {
  const shown = useTransform(controller, (value) => entranceProgress(index, value));
  const y = useTransform(shown, (progress) => (1 - progress) * 20);
  return <motion.div style={{ opacity: shown, y }}>{children}</motion.div>;
}

export function entranceProgress(index: number, value: number) {
  const start = Math.min(0.04 * index, 0.6);
  const end = Math.min(start + 0.4, 1);
  return easeOutCubic(Math.min(1, Math.max(0, (value - start) / (end - start))));
}
