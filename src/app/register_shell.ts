import { useIsPresent } from 'motion/react';
import { useEffect, useLayoutEffect, useRef } from 'react';
import type { Shell } from '#core/services/destinations.ts';
import { useServices } from './services.ts';

/** Lets the whole application open what this shell has. */
export function useRegisteredShell(shell: Shell) {
  const { destinations } = useServices();
  // Pages ask `has` while they are drawn, when an effect event must not be called.
  const latest = useRef(shell);
  useLayoutEffect(() => {
    latest.current = shell;
  });
  // After a sign-out the shell stays mounted while it fades out.
  const isPresent = useIsPresent();
  useEffect(() => {
    if (!isPresent) return;
    return destinations.registerShell({
      open: (...request) => latest.current.open(...request),
      has: (destination) => latest.current.has(destination),
    });
  }, [destinations, isPresent]);
}
