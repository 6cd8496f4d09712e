import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAgenda } from '../agenda_services.ts';
import type { AgendaEntry, FollowEntity } from '../data/records.ts';
import { shortTeamName } from '../data/sports_names.ts';
import { hasMatchAlert } from './follow_editor.ts';
import { followOfMatch } from './follow_matching.ts';

/** The follow that carries a coming match's alert. A match that has begun has none. */
export const alertFollow = (entry: AgendaEntry, follows: readonly FollowEntity[]) =>
  entry.event.status === 'live' || entry.event.status === 'finished' ? null : followOfMatch(entry, follows);

/** What a long press does, which changes the alerts of all matches of the follow. */
export const matchAlertHint = (
  t: TFunction,
  follow: FollowEntity,
  remindKey: 'hintRemind' | 'hintRemind15',
) =>
  hasMatchAlert(follow)
    ? t('tvV2.agenda.hintUnremindMatches', { name: shortTeamName(follow.name, follow.entityType) })
    : t(`tvV2.agenda.${remindKey}`);

/** Returns a function that switches a follow's alert before kick-off, and says how that went. */
export function useMatchAlert() {
  const { t } = useTranslation();
  const { followEditor } = useAgenda();
  const screen = useScreen();
  return async (follow: FollowEntity) => {
    if (follow.legacy) return showInfoToast(screen, t('discovery.follow.legacyNote'));
    if (followEditor.isSaving(follow)) return;
    if (!(await followEditor.toggleMatchAlert(follow))) return;
    const name = shortTeamName(follow.name, follow.entityType);
    showSuccessToast(
      screen,
      t(hasMatchAlert(follow) ? 'tvV2.agenda.matchReminderCleared' : 'tvV2.agenda.matchReminderSet', {
        name,
      }),
    );
  };
}
