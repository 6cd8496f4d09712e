import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { KnownTitle } from '#core/titles.ts';
import { showInfoToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from './agenda_services.ts';
import { type ReminderKey, type ReminderTitle, reminderKeyOf } from './data/calendar/calendar_service.ts';

/**
 * Returns a function that tells what the viewer has chosen for a title on any screen; undefined if nothing.
 */
export function useChosenReminders() {
  const chosen = useNotifier(useAgenda().calendar.reminders, (reminders) => reminders.chosen);
  return (title: ReminderKey) => chosen.get(reminderKeyOf(title));
}

/**
 * The state and action of a title page's "remind me" controls, with their toasts. Pass
 * null while none is offered.
 */
export function useReminder(title: ReminderTitle | null) {
  const { reminders } = useAgenda().calendar;
  const { t } = useTranslation();
  const screen = useScreen();
  const chosenReminder = useChosenReminders();
  const [fetched, setFetched] = useState<Readonly<Record<string, boolean>>>({});
  const [reminderBusy, setReminderBusy] = useState(false);
  const isChanging = useRef(false);
  const { kind, tmdbId } = title ?? {};

  useEffect(() => {
    if (!kind || !tmdbId) return;
    const title = { kind, tmdbId };
    void reminders
      .fetchStatus(title)
      .then(
        (isOn) => setFetched((known) => ({ ...known, [reminderKeyOf(title)]: isOn })),
        ignoreExpectedFailure,
      );
  }, [reminders, kind, tmdbId]);

  const reminderOn = title !== null && (chosenReminder(title) ?? fetched[reminderKeyOf(title)] ?? false);
  async function toggleReminder() {
    if (!title || isChanging.current) return;
    isChanging.current = true;
    setReminderBusy(true);
    const isDone = await (reminderOn ? reminders.clear(title) : reminders.set(title));
    if (isDone && reminderOn) showInfoToast(screen, t('discovery.agenda.reminderCleared'));
    else if (isDone) showSuccessToast(screen, t('discovery.agenda.reminderSet'));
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
  const { reminders } = useAgenda().calendar;
  const { t } = useTranslation();
  const screen = useScreen();
  const chosenReminder = useChosenReminders();
  const isReminded = ({ kind, tmdbId }: Pick<KnownTitle, 'kind' | 'tmdbId'>) =>
    tmdbId !== null && chosenReminder({ kind, tmdbId }) === true;
  const requested = useRef(new Set<string>());

  async function quickRemind({
    year,
    ...title
  }: ReminderTitle & { readonly year?: number | null | undefined }) {
    const key = reminderKeyOf(title);
    if (isReminded(title) || requested.current.has(key)) return false;
    requested.current.add(key);
    const releaseDate = title.releaseDate ?? (year ? `${year}-01-01` : null);
    const isOn = await reminders.set({ ...title, releaseDate });
    requested.current.delete(key);
    if (isOn) showSuccessToast(screen, t('discovery.agenda.reminderSet'));
    return isOn;
  }

  return { quickRemind, isReminded };
}
