import { useEffect, useState } from 'react';

/** Returns true once `isSo` has been true for `delayMs` without interruption. */
export function useLasting(isSo: boolean, delayMs: number) {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isSo) return;
    const timer = setTimeout(() => setHasLasted(true), delayMs);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isSo, delayMs]);
  return isSo && hasLasted;
}
