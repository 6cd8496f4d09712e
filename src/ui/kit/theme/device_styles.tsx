/*
 * Copies facts about the device onto the root element, as data attributes and custom properties,
 * so that style sheets can follow them without React. The same stillness flag also reaches
 * Motion's animations.
 */
import { MotionConfig } from 'motion/react';
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from '../layout/layout_metrics.ts';
import { useTvScaleFactor } from '../layout/tv_scale.ts';
import { useAnimationsDisabled } from '../motion/reduced_motion.ts';

/**
 * Exposes the device's layout, tier and motion setting to CSS, and whether two
 * fingers have enlarged the page.
 */
export function DeviceStyles({ children }: { children: ReactNode }) {
  const { isTvDevice, performanceTier } = useKit().device;
  const tvScale = useTvScaleFactor();
  const { pageEdgePadding } = useLayoutMetrics();
  // The low tier goes without animations even if the user has not turned them off.
  const isStill = useAnimationsDisabled() || performanceTier === 'low';
  // A layout effect, so the attributes are in place before the browser paints.
  useLayoutEffect(() => {
    const root = document.documentElement;
    root.dataset.layout = isTvDevice ? 'tv' : 'touch';
    root.dataset.tier = performanceTier;
    root.dataset.motion = isStill ? 'off' : 'on';
    root.style.setProperty('--tv-scale', `${tvScale}`);
    // Already scaled: a padding of 24 at a scale of 1.5 gives 36px, so styles must not multiply it
    // again.
    root.style.setProperty('--page-margin', `${pageEdgePadding * tvScale}px`);
  }, [isTvDevice, performanceTier, isStill, tvScale, pageEdgePadding]);
  useEffect(() => {
    const view = window.visualViewport;
    // The scale is 1 without zoom; the small margin ignores rounding. `view` exists here, since
    // only its own listener calls this.
    const follow = () => document.documentElement.toggleAttribute('data-enlarged', view!.scale > 1.01);
    view?.addEventListener('resize', follow);
    return () => view?.removeEventListener('resize', follow);
  }, []);
  return <MotionConfig skipAnimations={isStill}>{children}</MotionConfig>;
}
