import type { i18n } from 'i18next';
import { toFailure } from '../../../../core/services/failure.ts';
import { closeProgressDialog, showBlockingProgress } from '../../../../ui/kit/overlays/blocking_progress.tsx';
import { showConfirmDialog } from '../../../../ui/kit/overlays/show_confirm_dialog.tsx';
import { showErrorToast, showToast } from '../../../../ui/kit/overlays/toasts.ts';
import type { ScreenContext } from '../../../../ui/kit/screen_context.ts';
import type { AccountsContext } from '../../accounts_services.ts';

const RED = '#ef4444';
const INDIGO = '#7b73ff';
const ROSE = '#ef476f';

/** Who leaves, and where it is asked and told: `navigator` and `toasts` of the application, which outlive the screen. */
type Leaving = ScreenContext & Pick<AccountsContext, 'auth' | 'session'> & { readonly texts: i18n };

/** The session ends whatever the accounts say; everything of the user goes with it, and the sign-in appears. */
export async function confirmSignOut(leaving: Leaving) {
  const { auth, session, texts } = leaving;
  const isGuest = session.currentSession()?.user.is_anonymous === true;
  const isSure = await showConfirmDialog(leaving, {
    title: texts.t('account.signOutConfirm'),
    message: texts.t(isGuest ? 'account.guestSignOutMessage' : 'account.signOutMessage'),
    confirmLabel: texts.t('account.signOut'),
    cancelLabel: texts.t('common.cancel'),
    colour: RED,
    icon: 'signOut',
  });
  if (!isSure) return;
  showBlockingProgress(leaving, { text: texts.t('account.signingOut'), colour: INDIGO, icon: 'signOut' });
  await auth.signOut().catch(toFailure);
  closeProgressDialog(leaving);
}

/** When it fails, the user stays signed in and nothing on this device is lost. */
export async function confirmDeleteAccount(leaving: Leaving) {
  const { auth, texts } = leaving;
  const isSure = await showConfirmDialog(leaving, {
    title: texts.t('account.deleteAccountConfirm'),
    message: texts.t('account.deleteAccountMessage'),
    confirmLabel: texts.t('account.deletePermanently'),
    cancelLabel: texts.t('common.cancel'),
    colour: RED,
    icon: 'warning',
  });
  if (!isSure) return;
  showBlockingProgress(leaving, { text: texts.t('account.deleting'), colour: ROSE, icon: 'deleteAccount' });
  const result = await auth.deleteAccount();
  closeProgressDialog(leaving);
  if (result.success)
    showToast(leaving, texts.t('account.accountDeleted'), { kind: 'success', durationMs: 4000 });
  else showErrorToast(leaving, result.errorMessage ?? texts.t('account.deletionError'));
}
