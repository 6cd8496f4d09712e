import { expect, it } from 'vitest';
import { expiryWarning } from './playlist_expiry.ts';

it.each([
  [8 * 24, null],
  [7 * 24 + 1, null],
  [7 * 24, 7],
  [25, 2],
  [23, 1],
  [0.5, 0],
  [-1, 'expired'],
  [null, null],
])('%s hours before the end: %s', (hours, told) => {
  const end = hours === null ? 'soon' : new Date(Date.now() + hours * 3_600_000 + 1000).toISOString();
  const warning = expiryWarning({ status: 'online', statusReason: null, expirationDate: end });
  expect(warning?.kind === 'soon' ? warning.days : (warning?.kind ?? null)).toBe(told);
});
