import { useEffect, useState } from 'react';

const TICK_MS = 30_000;

/** The time, told anew every half minute while the screen is looked at, and at once when it is again. */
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
