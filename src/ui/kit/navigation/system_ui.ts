/** Screen orientation and system bars, where the device has them. All return at once and never fail. */
export const enableEdgeToEdge = () =>
  ignoreRefusal(() => document.fullscreenElement && document.exitFullscreen());

/** Hides the system bars on phones and tablets. A desktop window is unchanged. */
export const enterImmersiveMode = () =>
  ignoreRefusal(
    () => matchMedia('(pointer: coarse)').matches && document.documentElement.requestFullscreen(),
  );

export const allowAllOrientations = () => ignoreRefusal(() => screen.orientation.unlock());

export const lockOrientation = (orientation: 'landscape' | 'portrait') =>
  // Not in the types of the DOM: only some browsers have it.
  ignoreRefusal(() => (screen.orientation as { lock?(wanted: string): Promise<void> }).lock?.(orientation));

/** Browsers refuse these calls without a user gesture or device support. The page still works. */
function ignoreRefusal(ask: () => unknown) {
  void (async () => ask())().catch(() => {});
}
