/** Small knocks of the device in answer to a touch. Where it has none, nothing happens. */
export const lightHaptic = () => knock(10);
export const mediumHaptic = () => knock(20);
export const heavyHaptic = () => knock(35);
export const selectionHaptic = () => knock(5);

function knock(durationMs: number) {
  // Before the first touch browsers refuse it with a warning.
  if (globalThis.navigator?.userActivation?.hasBeenActive) globalThis.navigator.vibrate?.(durationMs);
}
