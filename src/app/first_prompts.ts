/*
 * Starts the push permission prompt without waiting for it, then offers the language invitation
 * and the news in turn, so the second waits until the first is settled.
 */
import { useEffect, useEffectEvent } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { offerWhatsNew } from '#features/engagement';
import { offerLanguageInvite } from '#features/settings';
import { useScreen } from '#kit/screen_context.ts';
import { useServices } from './services.ts';

/** Shows the one-time prompts, one after the other, when a main shell opens. */
export function useFirstPrompts() {
  const services = useServices();
  const screen = useScreen();
  const offer = useEffectEvent(async () => {
    void services.pushPermission.maybeShow();
    await offerLanguageInvite(screen, services);
    await offerWhatsNew(screen, services);
  });
  // Runs on mounting only; the effect event reads the current services and screen.
  useEffect(() => void offer().catch(ignoreExpectedFailure), []);
}
