import { afterEach, expect, it, vi } from 'vitest';
import { fromUtcDay, leftOf, toUtcDay } from './days.ts';

afterEach(() => vi.unstubAllEnvs());

it.each(['America/Los_Angeles', 'UTC', 'Pacific/Auckland'])('keeps the day of a date in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  const sent = Date.UTC(2030, 0, 2);
  const day = new Date(fromUtcDay(sent));
  expect([day.getDate(), day.getHours(), toUtcDay(day.getTime())]).toEqual([2, 0, sent]);
});

it.each([
  ['has just begun', 0, 100],
  ['is half over', 50, 50],
  ['is over', 150, 0],
  ['began before the clock was set back', -50, 0],
])('knows what is left of a pause that %s', (_, ageMs, left) => {
  expect(leftOf(100, 1000, 1000 + ageMs)).toBe(left);
});
