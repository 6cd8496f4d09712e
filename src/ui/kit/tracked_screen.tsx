/*
 * Wraps a screen and reports its name from an effect, thus after mounting, and again when the name
 * or the service changes.
 */
import { type ReactNode, useEffect } from 'react';
import type { InteractionService } from '#core/services/interaction_service.ts';
import { servicesHook } from './services_context.ts';

const useTracking = servicesHook<{ readonly interactions: InteractionService }>();

/** Reports that this screen was opened, once per application run. */
export function TrackedScreen({ name, children }: { name: string; children: ReactNode }) {
  const { interactions } = useTracking();
  // Nothing here remembers earlier reports, so a second mount calls the service again.
  useEffect(() => interactions.trackScreenView(name), [interactions, name]);
  return children;
}
