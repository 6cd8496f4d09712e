import type { ParseKeysWithoutVariables } from 'i18next';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import type { Services } from './services.ts';

/**
 * Says that the backend has refused a change, wherever the viewer is by now. The set-up stays silent, because what was
 * picked there is sent again.
 */
export function tellRefusal(services: Services, text: ParseKeysWithoutVariables) {
  if (services.appStart.page.kind !== 'postRegistration') showErrorToast(services, services.texts.t(text));
}
