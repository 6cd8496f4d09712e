import { useEffect, useReducer } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { EventLabels } from './event_labels.ts';

/** The labels read the time at each render. `useRepaint` in the screen above keeps them current. */
export function useEventLabels() {
  const { t, i18n } = useTranslation();
  const zone = useNotifier(useAgenda().calendar, (calendar) => calendar.zone);
  return new EventLabels(t, i18n.language, zone, Date.now());
}

export function useRepaint(intervalMs: number, isRunning: boolean) {
  const [, repaint] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(repaint, intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs, isRunning]);
}
