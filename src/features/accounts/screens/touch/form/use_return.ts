import { useEffect, useEffectEvent } from 'react';

/** How long the sign-in link may take to arrive after the viewer has returned from the browser. */
const LINK_MS = 2000;

/**
 * Calls `onReturn` when the viewer comes back from the browser without having signed in,
 * so that they can try again.
 */
export function useReturn(isAway: boolean, onReturn: () => void) {
  const notify = useEffectEvent(onReturn);
  useEffect(() => {
    if (!isAway) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const comeBack = () => {
      clearTimeout(timer);
      if (document.visibilityState === 'visible') timer = setTimeout(() => notify(), LINK_MS);
    };
    addEventListener('focus', comeBack);
    document.addEventListener('visibilitychange', comeBack);
    return () => {
      clearTimeout(timer);
      removeEventListener('focus', comeBack);
      document.removeEventListener('visibilitychange', comeBack);
    };
  }, [isAway]);
}
