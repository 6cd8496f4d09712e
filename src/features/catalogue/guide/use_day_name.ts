import { useTranslation } from 'react-i18next';
import { daysBetween } from '#core/days.ts';
import { useFormats } from '#kit/theme/formats.ts';

const NEAR_DAYS = new Map<number, 'liveTv.guideYesterday' | 'liveTv.guideToday' | 'liveTv.guideTomorrow'>([
  [-1, 'liveTv.guideYesterday'],
  [0, 'liveTv.guideToday'],
  [1, 'liveTv.guideTomorrow'],
]);

/** Returns a function that names a day of the guide: "Today", "Yesterday", "Tomorrow", or its date. */
export function useDayName() {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  return (time: number, now = Date.now()) => {
    const key = NEAR_DAYS.get(daysBetween(now, time));
    return key ? t(key) : formatDateLocalized('EEEE d MMMM', new Date(time));
  };
}
