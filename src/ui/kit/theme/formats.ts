import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';

/** Formats numbers and dates in the interface language. */
export function useFormats() {
  const { language } = useTranslation().i18n;
  return useMemo(
    () => ({
      formatCount: (count: number) => formatCount(language, count),
      formatDateLocalized: (pattern: string, date: Date) => formatDateLocalized(language, pattern, date),
    }),
    [language],
  );
}

export const formatCount = (locale: string, count: number) => new Intl.NumberFormat(locale).format(count);

/** Keeps a text such as "8.0 GB" in one piece inside right-to-left text. */
export const isolate = (text: string) => `\u2066${text}\u2069`;

/** Returns "45 min", "2 h" or "1 h 05", isolated. */
export function formatDuration(totalMinutes: number, minuteDigits = 2) {
  const [hours, minutes] = [Math.floor(totalMinutes / 60), totalMinutes % 60];
  if (hours === 0) return isolate(`${minutes} min`);
  return isolate(minutes === 0 ? `${hours} h` : `${hours} h ${String(minutes).padStart(minuteDigits, '0')}`);
}

/**
 * Formats the local date with a pattern such as "EEE d MMM". A pattern without separators ("Hm", "yMMMd") only selects
 * the fields, and the locale decides their order and punctuation.
 */
export function formatDateLocalized(locale: string, pattern: string, date: Date): string {
  const known = knownLocale(locale) ?? knownLocale(locale.split(/[-_]/)[0]!);
  if (!known) {
    const twoDigits = (value: number) => `${value}`.padStart(2, '0');
    return `${twoDigits(date.getDate())}/${twoDigits(date.getMonth() + 1)}`;
  }
  const fields = pattern.match(/([A-Za-z])\1*/g) ?? [];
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
    case 'j':
      return { hour: 'numeric' };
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
