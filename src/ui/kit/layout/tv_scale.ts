import { useKit } from '../kit_services.ts';
import { useWindowSize } from './window_size.ts';

/** The width that television screens are drawn for. */
const DESIGN_WIDTH = 1280;

/**
 * By what television lengths and text sizes are multiplied. Styles write `calc(20px * var(--tv-scale))`; this is for
 * code that needs the number, such as rows of a virtual list.
 */
export function useTvScaleFactor() {
  const { device } = useKit();
  const { width } = useWindowSize();
  return device.isTvDevice && width > 0 ? width / DESIGN_WIDTH : 1;
}

/** The same for inline styles. */
export const tvScaled = (length: number) => `calc(${length}px * var(--tv-scale))`;
