import { useEffect, useReducer } from 'react';
import type { Programme } from '#features/catalogue';
import { useNow } from '#kit/use_now.ts';

const STEP_MS = 30_000;
const AFTER_END_MS = 200;

/** Re-renders the component regularly while the programme runs, and once when it ends. */
export function useProgrammeTick(programme: Programme | null) {
  useNow(STEP_MS);
  const [, draw] = useReducer((count: number) => count + 1, 0);
  const endsAt = programme?.endTime?.getTime();
  useEffect(() => {
    const left = endsAt === undefined ? -1 : endsAt - Date.now();
    if (left < 0) return;
    const end = setTimeout(draw, left + AFTER_END_MS);
    return () => clearTimeout(end);
  }, [endsAt]);
}
