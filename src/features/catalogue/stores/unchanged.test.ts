import { expect, it } from 'vitest';
import { withUnchangedOf } from './unchanged.ts';

const held = Object.freeze({ name: 'Arena', logo: null, categories: ['1', '2'], versions: [{ id: 1 }] });

it('keeps what has stayed the same, whole or in part', () => {
  expect(withUnchangedOf(held, structuredClone(held))).toBe(held);
  const renamed = withUnchangedOf(held, { ...structuredClone(held), name: 'Arena One' });
  expect(renamed.versions).toBe(held.versions);
});

it.each([
  { name: 'Arena One' },
  { logo: 'a.png' },
  { categories: ['1'] },
  { categories: ['2', '1'] },
  { categories: { 0: '1', 1: '2' } },
  { categories: null },
  { versions: [{ id: 1, isBackup: true }] },
  { versions: [{}] },
  { versions: [{ id: 1 }, { id: 2 }] },
])('lets %j through', (change) => {
  const fresh = { ...held, ...change };
  expect(withUnchangedOf(held, structuredClone(fresh))).toStrictEqual(fresh);
});
