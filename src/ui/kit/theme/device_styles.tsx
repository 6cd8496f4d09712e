import { MotionConfig } from 'motion/react';
import { type ReactNode, useLayoutEffect } from 'react';
import { useKit } from '../kit_services.ts';
import { useTvScaleFactor } from '../layout/tv_scale.ts';
import { useAnimationsDisabled } from '../motion/reduced_motion.ts';

/** Exposes the device's layout, tier and motion setting to CSS. See theme.css. */
export function DeviceStyles({ children }: { children: ReactNode }) {
  const { isTvDevice, performanceTier } = useKit().device;
  const tvScale = useTvScaleFactor();
  const isStill = useAnimationsDisabled() || performanceTier === 'low';
  useLayoutEffect(() => {
    const root = document.documentElement;
    root.dataset.layout = isTvDevice ? 'tv' : 'touch';
    root.dataset.tier = performanceTier;
    root.dataset.motion = isStill ? 'off' : 'on';
    root.style.setProperty('--tv-scale', `${tvScale}`);
  }, [isTvDevice, performanceTier, isStill, tvScale]);
  return <MotionConfig skipAnimations={isStill}>{children}</MotionConfig>;
}
