/** "+0.5 s", with the signs of the language. */
export function formatDelay(locale: string, delayMs: number) {
  const seconds = new Intl.NumberFormat(locale, {
    minimumFractionDigits: 1,
    maximumFractionDigits: 1,
    signDisplay: 'exceptZero',
  }).format(delayMs / 1000);
  return `${seconds.replace('-', '−')} s`;
}
