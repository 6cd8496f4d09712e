import { expect, it, vi } from 'vitest';
import { KeptValue } from './kept_value.ts';

it('makes a value again when one of its inputs is another one, and when the last attempt has failed', () => {
  const kept = new KeptValue<object>();
  const make = vi.fn(() => ({}));
  const list = ['a'];
  const first = kept.get([list, 1], make);
  expect(kept.get([list, 1], make)).toBe(first);
  for (const inputs of [[['a'], 1], [list, 2], [list]]) kept.get(inputs, make);
  expect(make).toHaveBeenCalledTimes(4);

  const fail = () => {
    throw new Error('no');
  };
  expect(() => kept.get([], fail)).toThrow('no');
  const second = kept.get([], make);
  kept.drop();
  expect(kept.get([], make)).not.toBe(second);
});
