/** Curves for `transition.ease` that `motion` has no name for. */
export const EASE_OUT_CUBIC = [0.215, 0.61, 0.355, 1] as const;
export const EASE_IN_CUBIC = [0.55, 0.055, 0.675, 0.19] as const;
