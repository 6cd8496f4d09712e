/** Whether fingers are the main way to point, rather than a mouse. */
export const isTouched = () => !!globalThis.matchMedia?.('(pointer: coarse)').matches;
