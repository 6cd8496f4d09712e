import type { TFunction } from 'i18next';

const PERIODS = new Map<
  string | null,
  `eventCard.${'firstHalf' | 'halfTime' | 'secondHalf' | 'extraTime' | 'penalties'}`
>([
  ['1H', 'eventCard.firstHalf'],
  ['HT', 'eventCard.halfTime'],
  ['2H', 'eventCard.secondHalf'],
  ['ET', 'eventCard.extraTime'],
  ['P', 'eventCard.penalties'],
]);

/** The period of a running match. A status without a translation is shown as its code. */
export function periodText(t: TFunction, matchStatus: string | null) {
  const key = PERIODS.get(matchStatus);
  return key ? t(key) : matchStatus;
}
