import { useSyncExternalStore } from 'react';

const wish = () => matchMedia('(prefers-reduced-motion: reduce)');

/** The system asks for reduced motion. */
export const animationsDisabled = () => typeof matchMedia === 'function' && wish().matches;

export const useAnimationsDisabled = () => useSyncExternalStore(follow, animationsDisabled);

function follow(listener: () => void) {
  if (typeof matchMedia !== 'function') return () => {};
  const followed = wish();
  followed.addEventListener('change', listener);
  return () => followed.removeEventListener('change', listener);
}
