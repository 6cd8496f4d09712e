import type { i18n } from 'i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { ExitSurveyResult } from '#features/engagement';
import { closeProgressDialog, showBlockingProgress } from '#kit/overlays/blocking_progress.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { AccountsContext } from '../accounts_services.ts';

const INDIGO = '#7b73ff';
const ROSE = '#ef476f';
/** How long deleting the account waits for the exit survey to be sent. */
const SURVEY_MS = 4000;
/** The push token is deleted on this device in any case, so a silent backend is not waited for long. */
const UNREGISTER_MS = 3000;

/** What signing out needs. `navigator` and `toasts` must be the application's, because they outlive the screen. */
export type Leaving = ScreenContext &
  Pick<AccountsContext, 'auth' | 'feedback' | 'pushNotifications' | 'pushPermission'> & {
    readonly texts: i18n;
  };

/** Signs out even if the account service fails. The user's data is cleared and the sign-in page appears. */
export async function signOutWithProgress(leaving: Leaving) {
  const text = leaving.texts.t('account.signingOut');
  showBlockingProgress(leaving, { text, colour: INDIGO, icon: 'signOut' });
  await leaving.auth.signOut(() => unregisterPush(leaving)).catch(ignoreExpectedFailure);
  closeProgressDialog(leaving);
}

/** When it fails, the user stays signed in and nothing on this device is lost. */
export async function deleteAccountWithProgress(leaving: Leaving, survey: ExitSurveyResult) {
  const text = leaving.texts.t('account.deleting');
  showBlockingProgress(leaving, { text, colour: ROSE, icon: 'deleteAccount' });
  await Promise.all([
    waitAtMost(SURVEY_MS, sendExitSurvey(leaving, survey), undefined),
    unregisterPush(leaving),
  ]);
  const result = await leaving.auth.deleteAccount();
  if (!result.success) leaving.pushPermission.ensureInitializedIfGranted();
  closeProgressDialog(leaving);
  return result;
}

const unregisterPush = ({ pushNotifications }: Leaving) =>
  waitAtMost(UNREGISTER_MS, pushNotifications.unregisterToken(), undefined);

async function sendExitSurvey({ feedback }: Leaving, { reasons, message }: ExitSurveyResult) {
  if (reasons.length === 0 && !message.trim()) return;
  const context = feedback.deviceContext();
  await feedback.sendFeedback({ source: 'account_deletion', kind: 'exit', reasons, message, context });
}
