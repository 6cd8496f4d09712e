import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import { EventLabels } from './event_labels.ts';

/** The labels read the time at each render. The clock of the screen above keeps them current. */
export function useEventLabels() {
  const { t, i18n } = useTranslation();
  const zone = useNotifier(useAgenda().calendar, (calendar) => calendar.zone);
  return new EventLabels(t, i18n.language, zone, Date.now());
}
