/*
 * Checks that `toFailure` passes an expected failure through unreported, and logs an unforeseen
 * error once with the credentials in its address cut out.
 */
import { expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { connectLog } from '../log.ts';
import { toFailure } from './failure.ts';

it('reports what nobody foresaw, without the passwords in it, and nothing else', () => {
  const reported = vi.spyOn(console, 'error').mockImplementation(() => {});
  // Another test of this process may have connected the log with a host of its own.
  connectLog({ print: (line) => console.error(line) }, new Promise(() => {}));
  const offline = new Failure('unreachable');
  expect(toFailure(offline)).toBe(offline);
  // Has to come before the unforeseen error, since the spy keeps counting calls.
  expect(reported).not.toHaveBeenCalled();

  // A `TypeError` is not a `Failure`, so it gets the code `other`.
  expect(toFailure(new TypeError('no list at http://tv.example/live/ann/secret/1.ts')).code).toBe('other');
  expect(reported).toHaveBeenCalledOnce();
  const [line] = reported.mock.calls[0]!;
  expect(line).toContain('TypeError: no list at http://tv.example/….ts');
  expect(line).not.toContain('secret');
});
