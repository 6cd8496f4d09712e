import { useEffect, useMemo, useRef } from 'react';
import { type KitServices, useKit } from './kit_services.ts';

/**
 * The caller of a toast or dialog: `showToast(screen, t('…'))`. Nothing is shown once that screen has
 * unmounted. Outside screens, pass `services` instead.
 */
export interface ScreenContext extends Pick<KitServices, 'navigator' | 'toasts' | 'snackBars'> {
  /** Check this after every `await`. */
  isMounted?(): boolean;
}

export function useScreen(): Required<ScreenContext> {
  const { navigator, toasts, snackBars } = useKit();
  // From the first moment: a tap may come before the effects have run.
  const mounted = useRef(true);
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
