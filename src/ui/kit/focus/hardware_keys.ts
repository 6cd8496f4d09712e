import { useEffect, useEffectEvent } from 'react';

/** Observes every key press and repeat on all pages, before any handler. It cannot consume keys. */
export function useHardwareKeys(listener: (event: KeyboardEvent) => void) {
  const listen = useEffectEvent(listener);
  useEffect(() => {
    const handleKey = (event: KeyboardEvent) => listen(event);
    addEventListener('keydown', handleKey, true);
    return () => removeEventListener('keydown', handleKey, true);
  }, []);
}
