import { useSyncExternalStore } from 'react';

const mediaQuery = () => matchMedia('(prefers-reduced-motion: reduce)');

/** The system asks for reduced motion. */
export const animationsDisabled = () => typeof matchMedia === 'function' && mediaQuery().matches;

export const useAnimationsDisabled = () => useSyncExternalStore(follow, animationsDisabled);

function follow(listener: () => void) {
  if (typeof matchMedia !== 'function') return () => {};
  const query = mediaQuery();
  query.addEventListener('change', listener);
  return () => query.removeEventListener('change', listener);
}
