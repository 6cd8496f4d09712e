import { useEffect, useState } from 'react';

/** True once something has lasted for so long: what is over sooner needs no sign. */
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
