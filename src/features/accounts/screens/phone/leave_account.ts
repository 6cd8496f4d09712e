import type { i18n } from 'i18next';
import { createElement } from 'react';
import { toFailure } from '../../../../core/services/failure.ts';
import { waitAtMost } from '../../../../core/wait_at_most.ts';
import { closeProgressDialog, showBlockingProgress } from '../../../../ui/kit/overlays/blocking_progress.tsx';
import { showAdaptiveSheet } from '../../../../ui/kit/overlays/show_adaptive_sheet.tsx';
import { showConfirmDialog } from '../../../../ui/kit/overlays/show_confirm_dialog.tsx';
import { showErrorToast, showToast } from '../../../../ui/kit/overlays/toasts.ts';
import type { ScreenContext } from '../../../../ui/kit/screen_context.ts';
import { ExitFeedbackSheet, type ExitSurveyResult } from '../../../notifications/index.ts';
import type { AccountsContext } from '../../accounts_services.ts';

const RED = '#ef4444';
const INDIGO = '#7b73ff';
const ROSE = '#ef476f';
/** The deletion does not wait longer for its reasons to arrive. */
const SURVEY_MS = 4000;

/** Who leaves, and where it is asked and told: `navigator` and `toasts` of the application, which outlive the screen. */
type Leaving = ScreenContext &
  Pick<AccountsContext, 'auth' | 'session' | 'feedback'> & { readonly texts: i18n };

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

/** Asks for the reasons first. When it fails, the user stays signed in and nothing on this device is lost. */
export async function confirmDeleteAccount(leaving: Leaving) {
  const { auth, texts } = leaving;
  const survey = await showAdaptiveSheet<ExitSurveyResult>(leaving, createElement(ExitFeedbackSheet));
  if (!survey) return;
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
  await waitAtMost(SURVEY_MS, sendExitSurvey(leaving, survey), undefined);
  const result = await auth.deleteAccount();
  closeProgressDialog(leaving);
  if (result.success)
    showToast(leaving, texts.t('account.accountDeleted'), { kind: 'success', durationMs: 4000 });
  else showErrorToast(leaving, result.errorMessage ?? texts.t('account.deletionError'));
}

async function sendExitSurvey({ feedback }: Leaving, { reasons, message }: ExitSurveyResult) {
  if (reasons.length === 0 && !message.trim()) return;
  const context = feedback.deviceContext();
  await feedback.sendFeedback({ source: 'account_deletion', kind: 'exit', reasons, message, context });
}
