import { animate, motion, useMotionValue } from 'motion/react';
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef } from 'react';
import { useKit } from '../kit_services.ts';
import { EASE_OUT_CUBIC } from './curves.ts';
import { useAnimationsDisabled } from './reduced_motion.ts';

/** A touch that moves further than this is not a tap. */
const TAP_SLOP = 18;

/** A card that shrinks slightly while pressed. Scrolling cancels the press. */
export function PressScale({
  onTap,
  scale = 0.97,
  durationMs = 150,
  label,
  children,
}: {
  onTap: () => void;
  scale?: number;
  durationMs?: number;
  /** The accessible name, if the content has none. */
  label?: string | undefined;
  children: ReactNode;
}) {
  const shown = useMotionValue(1);
  const { device } = useKit();
  const isStill = useAnimationsDisabled() || device.performanceTier === 'low';
  const start = useRef<{ x: number; y: number }>(null);
  const isTap = useRef(false);
  const moveTo = (target: number) => {
    if (isStill) return;
    // Animates from the current size, with a proportional duration.
    const share = Math.abs(target - shown.get()) / (1 - scale);
    void animate(shown, target, { duration: (share * durationMs) / 1000, ease: EASE_OUT_CUBIC });
  };
  const release = () => {
    start.current = null;
    moveTo(1);
  };
  return (
    <motion.div
      role="button"
      aria-label={label}
      tabIndex={0}
      style={{ scale: shown }}
      onKeyDown={({ key, repeat }: KeyboardEvent) => key === 'Enter' && !repeat && onTap()}
      onPointerDown={(event: PointerEvent) => {
        if (!event.isPrimary || event.button !== 0) return;
        start.current = { x: event.clientX, y: event.clientY };
        moveTo(scale);
      }}
      onPointerMove={({ clientX, clientY }: PointerEvent) => {
        const from = start.current;
        if (from && Math.hypot(clientX - from.x, clientY - from.y) > TAP_SLOP) release();
      }}
      onPointerUp={() => {
        isTap.current = start.current !== null;
        release();
      }}
      // Acting on pointer up would let the following click hit whatever the tap opened.
      onClick={() => {
        if (isTap.current) onTap();
        isTap.current = false;
      }}
      onPointerCancel={release}
      onPointerLeave={() => start.current && release()}
    >
      {children}
    </motion.div>
  );
}
