import { useSyncExternalStore } from 'react';

/** Redraws when the window changes its size; in logical pixels. */
export function useWindowSize() {
  const width = useSyncExternalStore(followSize, () => innerWidth);
  const height = useSyncExternalStore(followSize, () => innerHeight);
  return { width, height };
}

function followSize(listener: () => void) {
  addEventListener('resize', listener);
  return () => removeEventListener('resize', listener);
}
