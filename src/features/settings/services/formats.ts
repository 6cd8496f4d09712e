import type { TFunction } from 'i18next';

export function formatRefreshAge(t: TFunction, ageMs: number | null) {
  if (ageMs === null) return t('settings.autoRefresh.never');
  const minutes = Math.floor(ageMs / 60_000);
  const hours = Math.floor(minutes / 60);
  if (minutes < 1) return t('settings.autoRefresh.justNow');
  if (hours < 1) return t('settings.autoRefresh.minutesAgo', { n: minutes });
  if (hours < 24) return t('settings.autoRefresh.hoursAgo', { n: hours });
  return t('settings.autoRefresh.daysAgo', { n: Math.floor(hours / 24) });
}

export function formatCacheSize(t: TFunction, bytes: number) {
  if (bytes < 2 ** 20) return t('settings.size.kilobytes', { n: Math.ceil(bytes / 2 ** 10) });
  if (bytes < 2 ** 30) return t('settings.size.megabytes', { n: Math.round(bytes / 2 ** 20) });
  return t('settings.size.gigabytes', { n: (bytes / 2 ** 30).toFixed(1) });
}
