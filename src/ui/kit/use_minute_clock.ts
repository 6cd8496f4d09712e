import { useEffect, useState } from 'react';
import { MINUTE_MS } from '#core/days.ts';

/** Moves rows into the right sections as time passes, for example at midnight. */
export function useMinuteClock(isRunning: boolean) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (!isRunning) return;
    setNow(Date.now());
    const timer = setInterval(() => setNow(Date.now()), MINUTE_MS);
    return () => clearInterval(timer);
  }, [isRunning]);
  return now;
}
