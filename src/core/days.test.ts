import { afterEach, expect, it, vi } from 'vitest';
import { fromUtcDay, toUtcDay } from './days.ts';

afterEach(() => vi.unstubAllEnvs());

it.each(['America/Los_Angeles', 'UTC', 'Pacific/Auckland'])('keeps the day of a date in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  const sent = Date.UTC(2030, 0, 2);
  const day = new Date(fromUtcDay(sent));
  expect([day.getDate(), day.getHours(), toUtcDay(day.getTime())]).toEqual([2, 0, sent]);
});
