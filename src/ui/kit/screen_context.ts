import { useEffect, useMemo, useRef } from 'react';
import { type KitServices, useKit } from './kit_services.ts';

/**
 * Who shows a toast or a dialog: `showToast(screen, t('…'))`. Asked for by a screen that is gone, they do nothing.
 * Outside of screens `services` takes its place.
 */
export interface ScreenContext extends Pick<KitServices, 'navigator' | 'toasts' | 'snackBars'> {
  /** To be asked after every wait. */
  isMounted?(): boolean;
}

export function useScreen(): Required<ScreenContext> {
  const { navigator, toasts, snackBars } = useKit();
  const mounted = useRef(false);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);
  return useMemo(
    () => ({ navigator, toasts, snackBars, isMounted: () => mounted.current }),
    [navigator, toasts, snackBars],
  );
}

export const isGone = (screen: ScreenContext) => screen.isMounted?.() === false;
