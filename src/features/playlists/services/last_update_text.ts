import type { TFunction } from 'i18next';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

/** How long ago a playlist was read, by its `lastUpdate`. */
export function lastUpdateText(t: TFunction, lastUpdate: string | null) {
  if (lastUpdate === null) return t('serverInfo.never');
  const ageMs = Date.now() - Date.parse(lastUpdate);
  if (Number.isNaN(ageMs)) return t('serverInfo.invalidDate');
  if (ageMs < MINUTE_MS) return t('common.justNow');
  if (ageMs < HOUR_MS) return t('common.minutesAgo', { count: Math.floor(ageMs / MINUTE_MS) });
  if (ageMs < DAY_MS) return t('common.hoursAgo', { count: Math.floor(ageMs / HOUR_MS) });
  if (ageMs < 30 * DAY_MS) return t('common.daysAgo', { count: Math.floor(ageMs / DAY_MS) });
  return t('common.overAMonthAgo');
}
