import { useTranslation } from 'react-i18next';
import { showErrorToast, showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAgenda } from '../agenda_services.ts';
import { followForEntry } from '../data/event_presentation.ts';
import type { AgendaEntry, FollowEntity } from '../data/records.ts';
import { hasMatchAlert } from './follow_editor.ts';

/** The follow that carries a coming match's alert. A match that has begun has none. */
export const reminderFollow = (entry: AgendaEntry, follows: readonly FollowEntity[]) =>
  entry.event.status === 'live' || entry.event.status === 'finished' ? null : followForEntry(entry, follows);

/** Returns a function that switches a follow's alert before kick-off, and says how that went. */
export function useMatchAlert() {
  const { t } = useTranslation();
  const { followEditor } = useAgenda();
  const screen = useScreen();
  return async (follow: FollowEntity) => {
    if (follow.legacy) return showInfoToast(screen, t('discovery.follow.legacyNote'));
    if (followEditor.isSaving(follow)) return;
    if (!(await followEditor.toggleMatchAlert(follow)))
      return showErrorToast(screen, t('discovery.agenda.reminderFailed'));
    showSuccessToast(
      screen,
      t(hasMatchAlert(follow) ? 'discovery.agenda.reminderCleared' : 'tvV2.agenda.matchReminderSet'),
    );
  };
}
