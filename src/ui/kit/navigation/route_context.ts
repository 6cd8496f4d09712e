import { createContext, use, useEffect, useEffectEvent } from 'react';
import { useKit } from '../kit_services.ts';
import { useNotifier } from '../use_notifier.ts';
import type { BackInterceptor, Route } from './navigator.ts';

export const RouteContext = createContext<Route | null>(null);

/** Returns the page or dialog that contains the calling component. */
export function useRoute() {
  const { navigator } = useKit();
  const route = use(RouteContext);
  if (!route) throw new Error('There is no NavigatorView above this component');
  const isCurrent = useNotifier(navigator, (n) => n.isCurrent(route));
  return {
    /** True if it is the top route. */
    isCurrent,
    /** Closes it with a result, even if it is not the top route. */
    close: (result?: unknown) => navigator.close(route, result),
  };
}

/**
 * Intercepts Back while the component is mounted and its page is on top. Returning true keeps the page open.
 */
export function useBackInterceptor(interceptor: BackInterceptor, isEnabled = true) {
  const { navigator } = useKit();
  const route = use(RouteContext);
  const intercept = useEffectEvent(interceptor);
  useEffect(() => {
    if (route && isEnabled) return navigator.interceptBack(route, () => intercept());
  }, [navigator, route, isEnabled]);
}
