import { useAnimationsDisabled } from './reduced_motion.ts';

/** How much something grows while it has the focus. */
export function useFocusScale(isFocused: boolean) {
  const isStill = useAnimationsDisabled();
  return isFocused && !isStill ? 1.06 : 1;
}
