import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { ExitSurveyResult } from '#features/engagement';
import { closeProgressDialog, showBlockingProgress } from '#kit/overlays/blocking_progress.tsx';
import type { AccountsServices } from '../accounts_services.ts';

const INDIGO = '#7b73ff';
const ROSE = '#ef476f';
/** How long deleting the account waits for the exit survey to be sent. */
const SURVEY_MS = 4000;
/** The push token is deleted on this device in any case, so a silent backend is not waited for long. */
const UNREGISTER_MS = 3000;

/** Signs out even if the account service fails. The user's data is cleared and the sign-in page appears. */
export async function signOutWithProgress(services: AccountsServices) {
  const text = services.texts.t('account.signingOut');
  showBlockingProgress(services, { text, colour: INDIGO, icon: 'signOut' });
  await services.auth.signOut(() => unregisterPush(services)).catch(ignoreExpectedFailure);
  closeProgressDialog(services);
}

/** When it fails, the user stays signed in and nothing on this device is lost. */
export async function deleteAccountWithProgress(services: AccountsServices, survey: ExitSurveyResult) {
  const text = services.texts.t('account.deleting');
  showBlockingProgress(services, { text, colour: ROSE, icon: 'deleteAccount' });
  await Promise.all([
    waitAtMost(SURVEY_MS, sendExitSurvey(services, survey), undefined),
    unregisterPush(services),
  ]);
  const result = await services.auth.deleteAccount();
  if (!result.success) services.pushPermission.ensureInitializedIfGranted();
  closeProgressDialog(services);
  return result;
}

const unregisterPush = ({ pushNotifications }: AccountsServices) =>
  waitAtMost(UNREGISTER_MS, pushNotifications.unregisterToken(), undefined);

async function sendExitSurvey({ feedback }: AccountsServices, { reasons, message }: ExitSurveyResult) {
  if (reasons.length === 0 && !message.trim()) return;
  const context = feedback.deviceContext();
  await feedback.sendFeedback({ source: 'account_deletion', kind: 'exit', reasons, message, context });
}
