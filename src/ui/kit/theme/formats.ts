import type { TFunction } from 'i18next';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { isolateForeign } from '#core/text_direction.ts';

/** Formats numbers and dates in the interface language. */
export function useFormats() {
  const { t, i18n } = useTranslation();
  const { language } = i18n;
  return useMemo(
    () => ({
      formatCount: (count: number) => formatCount(language, count),
      formatDecimal: (value: number) => formatDecimal(language, value),
      formatDateLocalized: (pattern: string, date: Date) => formatDateLocalized(language, pattern, date),
      formatSize: (bytes: number) => formatSize(language, bytes),
      formatSpeed: (bytesPerSecond: number) => formatSpeed(language, bytesPerSecond),
      formatTimeAgo: (ageMs: number) => formatTimeAgo(t, language, ageMs),
    }),
    [t, language],
  );
}

/** Kept, because making one takes 45 µs, using it 1, and a page of posters writes a hundred ratings. */
const numberFormats = new Map<string, Intl.NumberFormat>();

function numberFormat(locale: string, options: Intl.NumberFormatOptions = {}) {
  const key = `${locale} ${Object.values(options)}`;
  const known = numberFormats.get(key) ?? new Intl.NumberFormat(locale, options);
  numberFormats.set(key, known);
  return known;
}

export const formatCount = (locale: string, count: number) => numberFormat(locale).format(count);

/** Returns "8.7", in French "8,7": ratings and percentages. */
export const formatDecimal = (locale: string, value: number) =>
  numberFormat(locale, { minimumFractionDigits: 1, maximumFractionDigits: 1 }).format(value);

/** What a line or a list is joined of. Empty parts are left out. */
type Parts = readonly (string | number | false | null | undefined)[];

/** Lines are also joined where there is no page, such as in Node. */
const isRightToLeft = () => globalThis.document?.dir === 'rtl';

const partsOf = (parts: Parts) =>
  parts.filter(Boolean).map((part) => isolateForeign(`${part}`, isRightToLeft()));

/** Returns "Drama, Crime". There is no "and", because such lists are seldom complete. */
export const formatList = (t: TFunction, parts: Parts) => partsOf(parts).join(t('common.listSeparator'));

/** Returns "2021 · Drama". Each part keeps its own direction. */
export const formatLine = (parts: Parts) => partsOf(parts).join(' · ');

/** Keeps a text such as "18:00 – 19:30" in one piece inside right-to-left text. */
export const isolate = (text: string) => `\u2066${text}\u2069`;

const [KB, MB, GB] = [2 ** 10, 2 ** 20, 2 ** 30];

/** Returns "300 kB", "2 MB" or "8.0 GB", in French "8,0 Go". Less than a kilobyte counts as nothing. */
export function formatSize(locale: string, bytes: number) {
  if (bytes >= GB) return formatUnit(locale, 'gigabyte', bytes / GB, 1);
  return bytes >= MB || bytes < KB
    ? formatUnit(locale, 'megabyte', bytes / MB)
    : formatUnit(locale, 'kilobyte', bytes / KB);
}

export const formatSpeed = (locale: string, bytesPerSecond: number) =>
  bytesPerSecond >= MB
    ? formatUnit(locale, 'megabyte-per-second', bytesPerSecond / MB, 1)
    : formatUnit(locale, 'kilobyte-per-second', bytesPerSecond / KB);

const formatUnit = (locale: string, unit: string, value: number, digits = 0) =>
  numberFormat(locale, {
    style: 'unit',
    unit,
    minimumFractionDigits: digits,
    maximumFractionDigits: digits,
  }).format(value);

/** Returns "45 min", "2 h" or "1 h 05" in the interface language. */
export function formatDuration(t: TFunction, totalMinutes: number) {
  const [hours, minutes] = [Math.floor(totalMinutes / 60), totalMinutes % 60];
  if (hours === 0) return t('common.duration.minutes', { minutes });
  if (minutes === 0) return t('common.duration.hours', { hours });
  return t('common.duration.hoursMinutes', { hours, minutes: String(minutes).padStart(2, '0') });
}

/**
 * Returns "45 min left" or "1 h 05 left". Portuguese has a singular and a plural,
 * which follow the first number.
 */
export const formatTimeLeft = (t: TFunction, minutes: number) =>
  t('common.duration.left', { time: formatDuration(t, minutes), count: firstNumberOf(minutes) });

/** The number with which the duration begins. */
export const firstNumberOf = (minutes: number) => Math.floor(minutes / 60) || minutes;

/** Returns "3 hours ago", in whole units. It stands alone, so it begins with a capital letter. */
export function formatTimeAgo(t: TFunction, locale: string, ageMs: number) {
  if (ageMs < MINUTE_MS) return t('common.justNow');
  const [unit, unitMs] =
    ageMs < HOUR_MS
      ? (['minute', MINUTE_MS] as const)
      : ageMs < DAY_MS
        ? (['hour', HOUR_MS] as const)
        : (['day', DAY_MS] as const);
  const text = new Intl.RelativeTimeFormat(locale).format(-Math.floor(ageMs / unitMs), unit);
  return text.charAt(0).toLocaleUpperCase(locale) + text.slice(1);
}

/**
 * Formats the local date with a pattern such as "EEE d MMM". A pattern without separators ("Hm", "yMMMd")
 * only selects the fields, and the locale decides their order and punctuation.
 */
export function formatDateLocalized(locale: string, pattern: string, date: Date): string {
  const known = knownLocale(locale) ?? knownLocale(locale.split(/[-_]/)[0]!);
  if (!known) {
    const twoDigits = (value: number) => `${value}`.padStart(2, '0');
    return `${twoDigits(date.getDate())}/${twoDigits(date.getMonth() + 1)}`;
  }
  const fields = pattern.match(/([A-Za-z])\1*/g) ?? [];
  // American English would write "October 24" beside our "Monday 28 December".
  if (fields.length > 1 && /^[EdMy]+$/.test(pattern) && known.startsWith('en')) {
    const inOrder = [...'EdMy'].flatMap((letter) => fields.find((field) => field[0] === letter) ?? []);
    return formatDateLocalized(known, inOrder.join(' '), date);
  }
  if (/^[A-Za-z]+$/.test(pattern))
    return formatter(known, Object.assign({}, ...fields.map(fieldOptions))).format(date);
  return pattern.replace(/([A-Za-z])\1*/g, (field) => {
    if (/^[Hms]+$/.test(field)) return formatClockField(field, date);
    const options = fieldOptions(field);
    const [type] = Object.keys(options);
    return formatter(known, options)
      .formatToParts(date)
      .find((part) => part.type === type)!.value;
  });
}

/** Returns the canonical tag ("iw" becomes "he"), or undefined if it is not supported. */
function knownLocale(locale: string) {
  try {
    return Intl.DateTimeFormat.supportedLocalesOf(locale)[0];
  } catch {
    // not a language tag at all
    return undefined;
  }
}

const WIDTHS = ['short', 'short', 'short', 'long', 'narrow'] as const;

function fieldOptions(field: string): Intl.DateTimeFormatOptions {
  const digits = field.length === 2 ? '2-digit' : 'numeric';
  switch (field[0]) {
    case 'E':
      return { weekday: WIDTHS[field.length - 1]! };
    case 'd':
      return { day: digits };
    case 'M':
    case 'L':
      return { month: field.length < 3 ? digits : WIDTHS[field.length - 1]! };
    case 'y':
      return { year: digits };
    case 'H':
      return { hour: '2-digit', hourCycle: 'h23' };
    case 'm':
      return { minute: '2-digit' };
    case 's':
      return { second: '2-digit' };
    default:
      throw new Error(`No date has a field "${field}"`);
  }
}

/** Intl drops the leading zero of minutes and hours that are formatted alone. */
function formatClockField(field: string, date: Date) {
  const value = { H: date.getHours(), m: date.getMinutes(), s: date.getSeconds() }[
    field[0] as 'H' | 'm' | 's'
  ];
  return `${value}`.padStart(field.length, '0');
}

/** Always Gregorian, because programme guides and release dates are. */
const formatter = (locale: string, options: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat(locale, { calendar: 'gregory', ...options });
