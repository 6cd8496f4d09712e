import type { TFunction } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';

export function formatRefreshAge(t: TFunction, ageMs: number | null) {
  if (ageMs === null) return t('settings.autoRefresh.never');
  const minutes = Math.floor(ageMs / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return t('settings.autoRefresh.justNow');
  if (hours < 1) return t('settings.autoRefresh.minutesAgo', { n: minutes });
  if (hours < 24) return t('settings.autoRefresh.hoursAgo', { n: hours });
  return t('settings.autoRefresh.daysAgo', { n: Math.floor(hours / 24) });
}
