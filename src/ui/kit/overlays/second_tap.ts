import { type MouseEvent, useState } from 'react';

const DOUBLE_TAP_MS = 300;

/** Detects the second tap of a double tap, which should not hit what the first tap opened. */
export function useIsSecondTap() {
  const [openedAt] = useState(() => performance.now());
  return ({ timeStamp }: MouseEvent) => timeStamp - openedAt <= DOUBLE_TAP_MS;
}
