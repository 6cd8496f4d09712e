import { createContext, use } from 'react';
import { useKit } from '../kit_services.ts';
import { useWindowSize } from './window_size.ts';

/** The width that television screens are drawn for. */
export const DESIGN_WIDTH = 1280;

/** Set by `TvMagnified`. */
export const TvMagnificationContext = createContext(1);

/**
 * The factor for television lengths and text sizes. Styles use `calc(20px * var(--tv-scale))`. This hook is
 * for code that needs the number, such as the row height of a virtual list.
 */
export function useTvScaleFactor() {
  const { device } = useKit();
  const { width } = useWindowSize();
  const magnification = use(TvMagnificationContext);
  return device.isTvDevice && width > 0 ? (width / DESIGN_WIDTH) * magnification : 1;
}

/** A scaled length for inline styles. */
export const tvScaled = (length: number) => `calc(${length}px * var(--tv-scale))`;
