/*
 * Turns counts, server records and network measurements into the short texts and flags that the
 * monitoring screens show. Most of it depends only on its arguments, but the two functions that
 * measure against a date read the clock at the moment of the call, so their answers age until the
 * caller renders again.
 */
import type { TFunction } from 'i18next';
import { MINUTE_MS } from '#core/days.ts';
import type { NetworkMetrics, ServerInfo } from '../records/server.ts';

export const NO_VALUE = '-';
const NOT_MEASURED = 'N/A';

export function formatCompactCount(count: number) {
  // 999 stays "999", 12340 becomes "12.3k" and 2500000 becomes "2.5M".
  if (count >= 1_000_000) return `${(count / 1_000_000).toFixed(1)}M`;
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : `${count}`;
}

/** "7d", or "7j" in French. */
export const formatDays = (days: number, language: string) =>
  new Intl.NumberFormat(language, {
    style: 'unit',
    unit: 'day',
    unitDisplay: 'narrow',
    numberingSystem: 'latn',
  }).format(days);

export const clampPercent = (percent: number) => Math.min(100, Math.max(0, percent));

export const serverAddressText = ({ hostname, port }: ServerInfo) =>
  port ? `${hostname}:${port}` : hostname;

/**
 * The word boundaries keep "inactive" from matching, and case does not matter.
 */
export const isAccountActive = ({ authStatus }: ServerInfo) => /\bactive\b/i.test(authStatus);

export function expirationText(
  { expirationDate, expiration }: ServerInfo,
  formatDate: (pattern: string, date: Date) => string,
) {
  return expirationDate ? formatDate('yMMMd', new Date(expirationDate)) : expiration || NOT_MEASURED;
}

export function networkTexts(metrics: NetworkMetrics | null) {
  // The default turns undefined into null, so absent metrics and an absent field both read as not
  // measured, while a real 0 still gives "0ms".
  const milliseconds = (value: number | null = null) => (value === null ? NOT_MEASURED : `${value}ms`);
  const bandwidth = metrics?.bandwidthMbps ?? null;
  return {
    ping: milliseconds(metrics?.pingMs),
    jitter: milliseconds(metrics?.jitterMs),
    dnsLookup: milliseconds(metrics?.dnsLookupMs),
    bandwidth: bandwidth === null ? NOT_MEASURED : `${bandwidth.toFixed(1)} Mbps`,
  };
}

/**
 * A time that cannot be parsed gives NaN, and a comparison with NaN is false, so such a
 * measurement counts as stale.
 */
export const networkMeasureIsFresh = (metrics: NetworkMetrics | null) =>
  Date.now() - Date.parse(metrics?.measuredAt ?? '') < 5 * MINUTE_MS;

/** The time left until a date, in whole days, hours or minutes. */
export function expiryTimeLeftLabel(t: TFunction, language: string, expirationDate: string) {
  const minutes = Math.floor((Date.parse(expirationDate) - Date.now()) / MINUTE_MS);
  // This has to come before the comparisons: NaN fails them all and would reach the formatter as a
  // number of minutes.
  if (Number.isNaN(minutes)) return t('serverInfo.invalidDate');
  if (minutes < 0) return t('contentMessages.expired');
  // The largest unit that fits wins and the rest is dropped: 1500 minutes give 1 day, 1439 give 23
  // hours, and under a minute gives 0 minutes.
  const [unit, size] = minutes >= 1440 ? ['day', 1440] : minutes >= 60 ? ['hour', 60] : ['minute', 1];
  return new Intl.NumberFormat(language, { style: 'unit', unit, unitDisplay: 'long' }).format(
    Math.floor(minutes / size),
  );
}
