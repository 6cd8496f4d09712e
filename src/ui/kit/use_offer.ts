import type { Offer } from '#core/services/offers.ts';
import { useKit } from './kit_services.ts';
import { useNotifier } from './use_notifier.ts';

/** Whether a screen may offer this for the active playlist on this device. */
export const useOffer = (offer: Offer) => useNotifier(useKit().offers, (offers) => offers.has(offer));
