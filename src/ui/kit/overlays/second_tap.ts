import { type MouseEvent, useState } from 'react';

const DOUBLE_TAP_MS = 300;

/** Who taps a button twice means that button, not what it has just opened under the finger. */
export function useIsSecondTap() {
  const [openedAt] = useState(() => performance.now());
  return ({ timeStamp }: MouseEvent) => timeStamp - openedAt <= DOUBLE_TAP_MS;
}
