import { isAuthRetryableFetchError } from '@supabase/supabase-js';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import type { AccountsServices } from './accounts_services.ts';
import { ResetPasswordScreen } from './pages.ts';
import { isTaken } from './services/taken.ts';

/**
 * Handles the links that lead back from an e-mail or from signing in through the browser, and shows the
 * outcome in a toast. Returns false for any other link.
 */
export async function openAccountLink(services: AccountsServices, link: string) {
  const { session, auth, navigator, texts } = services;
  let isRecovery = false;
  const stop = session.events.listen((event) => {
    isRecovery ||= event === 'passwordRecovery';
  });
  try {
    if (!(await session.openAuthLink(link))) return false;
    if (session.hasSession()) void auth.refreshMe();
    else showSuccessToast(services, texts.t('auth.emailConfirmed'));
    if (isRecovery) void navigator.push(<ResetPasswordScreen />, fadeInRoute);
  } catch (error) {
    showErrorToast(services, texts.t(errorTextKey(error)));
  } finally {
    stop();
  }
  return true;
}

function errorTextKey(error: unknown) {
  if (isAuthRetryableFetchError(error)) return 'errors.connectionRetry';
  return isTaken(error) ? 'auth.guestUpgradeTaken' : 'auth.linkSpent';
}
