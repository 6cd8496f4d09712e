import { useEffect, useReducer } from 'react';
import type { Programme } from '#features/catalogue';

const TICK_MS = 30_000;
const AFTER_END_MS = 200;

/** Re-renders the component regularly while the programme runs, and once when it ends. */
export function useProgrammeTick(programme: Programme | null) {
  const [, draw] = useReducer((count: number) => count + 1, 0);
  const endsAt = programme?.endTime?.getTime();
  useEffect(() => {
    const ticks = setInterval(draw, TICK_MS);
    const left = endsAt === undefined ? -1 : endsAt - Date.now();
    const end = left >= 0 ? setTimeout(draw, left + AFTER_END_MS) : undefined;
    return () => {
      clearInterval(ticks);
      clearTimeout(end);
    };
  }, [endsAt]);
}
