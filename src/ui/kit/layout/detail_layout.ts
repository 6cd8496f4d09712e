/*
 * Computes the sizes of a collection page from the window, the device and the television scale,
 * and recomputes them only when one of these changes.
 */
import { useMemo } from 'react';
import { useKit } from '../kit_services.ts';
import { useTvScaleFactor } from './tv_scale.ts';
import { useWindowSize } from './window_size.ts';

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** The sizes of a collection page, in pixels. `scale` is the television's scale factor. */
function detailLayoutMetrics(screen: { width: number; height: number; isTvDevice: boolean }, scale = 1) {
  // The limits apply before scaling. For a television of 1920 by 1080 at scale 2, the hero is 0.65
  // * 1080 / 2 = 351, within its limits, so 702 pixels. The title is 27.84, raised to 48, so 96
  // pixels.
  const width = screen.width / scale;
  const heroHeight = clamp((0.65 * screen.height) / scale, 320, 820);
  const sidePadding = screen.isTvDevice ? 44 : clamp(0.035 * width, 24, 80);
  return {
    heroHeight: heroHeight * scale,
    sidePadding: sidePadding * scale,
    displayTitleSize: clamp(0.029 * width, 48, 64) * scale,
  };
}

export function useDetailLayout() {
  const { isTvDevice } = useKit().device;
  const { width, height } = useWindowSize();
  const scale = useTvScaleFactor();
  return useMemo(
    () => detailLayoutMetrics({ width, height, isTvDevice }, scale),
    [width, height, isTvDevice, scale],
  );
}
