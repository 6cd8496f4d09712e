import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { showErrorToast, showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useAgenda } from './agenda_services.ts';
import type { ReminderKey, ReminderTitle } from './data/calendar/calendar_service.ts';

const keyOf = ({ kind, tmdbId }: ReminderKey) => `${kind}:${tmdbId}`;

/** The state and action of a title page's "remind me" controls, with their toasts. Pass null while none is offered. */
export function useReminder(title: ReminderTitle | null) {
  const { calendar } = useAgenda();
  const { t } = useTranslation();
  const screen = useScreen();
  const [states, setStates] = useState<Readonly<Record<string, boolean>>>({});
  const [reminderBusy, setReminderBusy] = useState(false);
  const isChanging = useRef(false);
  const { kind, tmdbId } = title ?? {};

  useEffect(() => {
    if (!kind || !tmdbId) return;
    const key = keyOf({ kind, tmdbId });
    // What the viewer has chosen in the meantime is newer than this response.
    void calendar
      .fetchReminderStatusOf({ kind, tmdbId })
      .then((isOn) => setStates((known) => ({ [key]: isOn, ...known })), ignoreExpectedFailure);
  }, [calendar, kind, tmdbId]);

  const reminderOn = title !== null && states[keyOf(title)] === true;
  async function toggleReminder() {
    if (!title || isChanging.current) return;
    isChanging.current = true;
    setReminderBusy(true);
    try {
      const isOn = reminderOn ? await calendar.clearReminder(title) : await calendar.setReminder(title);
      setStates((known) => ({ ...known, [keyOf(title)]: isOn === true }));
      if (reminderOn) showInfoToast(screen, t('discovery.agenda.reminderCleared'));
      else if (isOn) showSuccessToast(screen, t('discovery.agenda.reminderSet'));
      else showErrorToast(screen, t('discovery.agenda.reminderFailed'));
    } catch (error) {
      ignoreExpectedFailure(error);
      showErrorToast(screen, t('discovery.agenda.reminderFailed'));
    }
    isChanging.current = false;
    setReminderBusy(false);
  }

  return {
    reminderOn,
    reminderBusy,
    toggleReminder,
    glyph: reminderOn ? 'reminderOn' : 'reminderOff',
    label: t(reminderOn ? 'mediaDetail.reminderOn' : 'discovery.match.remindMe'),
  } as const;
}

/** For lists of suggestions, where a reminder can be set but not cleared. */
export function useQuickReminders() {
  const { calendar } = useAgenda();
  const { t } = useTranslation();
  const screen = useScreen();
  const [reminded, setReminded] = useState<ReadonlySet<string>>(new Set());
  const requested = useRef(new Set<string>());

  async function quickRemind({
    year,
    ...title
  }: ReminderTitle & { readonly year?: number | null | undefined }) {
    const key = keyOf(title);
    if (requested.current.has(key)) return false;
    requested.current.add(key);
    const releaseDate = title.releaseDate ?? (year ? `${year}-01-01` : null);
    const isOn = await calendar.setReminder({ ...title, releaseDate }).catch(ignoreExpectedFailure);
    if (!isOn) {
      requested.current.delete(key);
      showErrorToast(screen, t('discovery.agenda.reminderFailed'));
      return false;
    }
    setReminded((known) => new Set(known).add(key));
    showSuccessToast(screen, t('discovery.agenda.reminderSet'));
    return true;
  }

  return { quickRemind, isReminded: (title: ReminderKey) => reminded.has(keyOf(title)) };
}
