/** Screen orientation and system bars, where the device has them. All return at once and never fail. */
export const enableEdgeToEdge = () =>
  ignoreRefusal(() => document.fullscreenElement && document.exitFullscreen());

/** Without system bars, on phones and tablets; a window on a desk stays as it is. */
export const enterImmersiveMode = () =>
  ignoreRefusal(
    () => matchMedia('(pointer: coarse)').matches && document.documentElement.requestFullscreen(),
  );

export const allowAllOrientations = () => ignoreRefusal(() => screen.orientation.unlock());

export const lockOrientation = (orientation: 'landscape' | 'portrait') =>
  // Not in the types of the DOM: only some browsers have it.
  ignoreRefusal(() => (screen.orientation as { lock?(wanted: string): Promise<void> }).lock?.(orientation));

/** Browsers refuse without a touch before, and on devices that cannot: the page is as usable as before. */
function ignoreRefusal(ask: () => unknown) {
  void (async () => ask())().catch(() => {});
}
