import { useMemo } from 'react';
import { useKit } from '../kit_services.ts';
import { useTvScaleFactor } from './tv_scale.ts';
import { useWindowSize } from './window_size.ts';

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));

/** The sizes of a title or collection page, in pixels. `scale` is the television's scale factor. */
export function detailLayoutMetrics(
  screen: { width: number; height: number; isTvDevice: boolean },
  scale = 1,
) {
  const width = screen.width / scale;
  const heroHeight = clamp((0.65 * screen.height) / scale, 320, 820);
  const sidePadding = screen.isTvDevice ? 44 : clamp(0.035 * width, 24, 80);
  const posterHeight = clamp(0.5 * heroHeight, 180, 380) * scale;
  const cardWidth = clamp(0.094 * width, 120, 180) * scale;
  return {
    heroHeight: heroHeight * scale,
    sidePadding: sidePadding * scale,
    posterWidth: (posterHeight * 2) / 3,
    posterHeight,
    posterGap: clamp(0.6 * sidePadding, 20, 48) * scale,
    displayTitleSize: clamp(0.029 * width, 48, 64) * scale,
    sectionTitleSize: clamp(0.0146 * width, 22, 32) * scale,
    bodyTextSize: clamp(0.0115 * width, 20, 26) * scale,
    cardWidth,
    cardHeight: cardWidth * 1.5,
    castPhotoSize: clamp(0.068 * width, 96, 130) * scale,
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
