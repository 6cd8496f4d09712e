import { useEffect, useEffectEvent } from 'react';

/** Sees every key that goes down or repeats, on all pages and before anybody else; it cannot handle any. */
export function useHardwareKeys(listener: (event: KeyboardEvent) => void) {
  const listen = useEffectEvent(listener);
  useEffect(() => {
    const hear = (event: KeyboardEvent) => listen(event);
    addEventListener('keydown', hear, true);
    return () => removeEventListener('keydown', hear, true);
  }, []);
}
