/*
 * Asks for confirmation before an account is left, either by signing out or by deleting it for
 * good, and then hands over to the functions that do the work and show progress. Both flows stop
 * without any change as soon as the user backs out of a step.
 */
import { createElement } from 'react';
import { ExitFeedbackSheet, type ExitSurveyResult } from '#features/engagement';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { showErrorToast, showToast } from '#kit/overlays/toasts.ts';
import type { AccountsServices } from '../../accounts_services.ts';
import { deleteAccountWithProgress, signOutWithProgress } from '../leaving.ts';

const RED = '#ef4444';

export async function confirmSignOut(services: AccountsServices) {
  const { session, texts } = services;
  // A guest is warned with a different message. Without a session the ordinary one is used.
  const isGuest = session.currentSession()?.user.is_anonymous === true;
  const isSure = await showConfirmDialog(services, {
    title: texts.t('account.signOutConfirm'),
    message: texts.t(isGuest ? 'account.guestSignOutMessage' : 'account.signOutMessage'),
    confirmLabel: texts.t('account.signOut'),
    cancelLabel: texts.t('common.cancel'),
    colour: RED,
    icon: 'signOut',
  });
  if (isSure) await signOutWithProgress(services);
}

/** Shows the exit survey before deleting. */
export async function confirmDeleteAccount(services: AccountsServices) {
  const { texts } = services;
  const survey = await showAdaptiveSheet<ExitSurveyResult>(services, createElement(ExitFeedbackSheet));
  // Closing the survey without a result cancels the deletion before the confirmation is even
  // shown.
  if (!survey) return;
  const isSure = await showConfirmDialog(services, {
    title: texts.t('account.deleteAccountConfirm'),
    message: texts.t('account.deleteAccountMessage'),
    confirmLabel: texts.t('account.deletePermanently'),
    cancelLabel: texts.t('common.cancel'),
    colour: RED,
    icon: 'warning',
  });
  if (!isSure) return;
  // The survey travels with the deletion. A failure comes back as a result, and its own message is
  // preferred to the general one.
  const result = await deleteAccountWithProgress(services, survey);
  if (result.success)
    showToast(services, texts.t('account.accountDeleted'), { kind: 'success', durationMs: 4000 });
  else showErrorToast(services, result.errorMessage ?? texts.t('account.deletionError'));
}
