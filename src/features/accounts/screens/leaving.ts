import type { i18n } from 'i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { ExitSurveyResult } from '#features/engagement';
import { closeProgressDialog, showBlockingProgress } from '#kit/overlays/blocking_progress.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { AccountsContext } from '../accounts_services.ts';

const INDIGO = '#7b73ff';
const ROSE = '#ef476f';
/** The deletion does not wait longer for its reasons to arrive. */
const SURVEY_MS = 4000;

/** Who leaves, and where it is told: `navigator` and `toasts` of the application, which outlive the screen. */
export type Leaving = ScreenContext & Pick<AccountsContext, 'auth' | 'feedback'> & { readonly texts: i18n };

/** The session ends whatever the accounts say; everything of the user goes with it, and the sign-in appears. */
export async function signOutShown(leaving: Leaving) {
  const text = leaving.texts.t('account.signingOut');
  showBlockingProgress(leaving, { text, colour: INDIGO, icon: 'signOut' });
  await leaving.auth.signOut().catch(ignoreExpectedFailure);
  closeProgressDialog(leaving);
}

/** When it fails, the user stays signed in and nothing on this device is lost. */
export async function deleteAccountShown(leaving: Leaving, survey: ExitSurveyResult) {
  const text = leaving.texts.t('account.deleting');
  showBlockingProgress(leaving, { text, colour: ROSE, icon: 'deleteAccount' });
  await waitAtMost(SURVEY_MS, sendExitSurvey(leaving, survey), undefined);
  const result = await leaving.auth.deleteAccount();
  closeProgressDialog(leaving);
  return result;
}

async function sendExitSurvey({ feedback }: Leaving, { reasons, message }: ExitSurveyResult) {
  if (reasons.length === 0 && !message.trim()) return;
  const context = feedback.deviceContext();
  await feedback.sendFeedback({ source: 'account_deletion', kind: 'exit', reasons, message, context });
}
