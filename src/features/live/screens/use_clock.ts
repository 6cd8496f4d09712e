import { useEffect, useState } from 'react';

const TICK_MS = 30_000;

/**
 * Returns the time, updated every 30 seconds while the screen is active and at once
 * when it becomes active again.
 */
export function useClock(isActive: boolean) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!isActive) return;
    const tell = () => document.visibilityState === 'visible' && setNow(Date.now());
    tell();
    const timer = setInterval(tell, TICK_MS);
    document.addEventListener('visibilitychange', tell);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', tell);
    };
  }, [isActive]);
  return now;
}
