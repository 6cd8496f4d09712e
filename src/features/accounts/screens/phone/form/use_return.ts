import { useEffect, useEffectEvent } from 'react';

/** So long a link may take from the browser to here, once the viewer is back. */
const LINK_MS = 2000;

/** Whoever comes back from the browser without having signed in there may choose again. */
export function useReturn(isAway: boolean, onReturn: () => void) {
  const tell = useEffectEvent(onReturn);
  useEffect(() => {
    if (!isAway) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const comeBack = () => {
      clearTimeout(timer);
      if (document.visibilityState === 'visible') timer = setTimeout(() => tell(), LINK_MS);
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
