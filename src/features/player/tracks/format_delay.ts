/** Formats a delay as "+0.5 s" in the given locale. */
export function formatDelay(locale: string, delayMs: number) {
  const seconds = new Intl.NumberFormat(locale, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    signDisplay: 'exceptZero',
  }).format(delayMs / 1000);
  return `${seconds.replace('-', '−')} s`;
}
