/** Short vibrations in response to a touch. They do nothing on devices that cannot vibrate. */
export const lightHaptic = () => vibrate(10);
export const mediumHaptic = () => vibrate(20);
export const heavyHaptic = () => vibrate(35);
export const selectionHaptic = () => vibrate(5);

function vibrate(durationMs: number) {
  // Before the first touch browsers refuse it with a warning.
  if (globalThis.navigator?.userActivation?.hasBeenActive) globalThis.navigator.vibrate?.(durationMs);
}
