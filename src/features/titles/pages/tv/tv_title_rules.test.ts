/*
 * Checks runtime labels at their edges: empty for zero, full hours without minutes, and minutes
 * after an hour padded to two digits.
 */
import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { tvRuntimeLabel } from './tv_title_rules.ts';

const t = ((key: string, { count }: { count: number }) =>
  `${count} ${key.includes('hours') ? 'h' : 'min'}`) as unknown as TFunction;

it('writes runtimes in minutes or hours', () => {
  expect([0, 45, 60, 61, 135].map((minutes) => tvRuntimeLabel(t, minutes))).toEqual([
    '',
    '45 min',
    '1 h',
    '1 h 01',
    '2 h 15',
  ]);
});
