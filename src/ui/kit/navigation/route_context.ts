import { createContext, use, useEffect, useEffectEvent } from 'react';
import { useKit } from '../kit_services.ts';
import { useNotifier } from '../use_notifier.ts';
import type { BackInterceptor, Route } from './navigator.ts';

export const RouteContext = createContext<Route | null>(null);

/** The page or dialog that the caller stands in. */
export function useRoute() {
  const { navigator } = useKit();
  const route = use(RouteContext);
  if (!route) throw new Error('There is no NavigatorView above this component');
  const isCurrent = useNotifier(navigator, (n) => n.isCurrent(route));
  return {
    /** Nothing lies above it. */
    isCurrent,
    /** Closes it with a result, also when something lies above it. */
    close: (result?: unknown) => navigator.close(route, result),
  };
}

/** While this component is there, and its page on top, Back asks it first. True keeps the page open. */
export function useBackInterceptor(interceptor: BackInterceptor, isEnabled = true) {
  const { navigator } = useKit();
  const route = use(RouteContext);
  const intercept = useEffectEvent(interceptor);
  useEffect(() => {
    if (route && isEnabled) return navigator.interceptBack(route, () => intercept());
  }, [navigator, route, isEnabled]);
}
