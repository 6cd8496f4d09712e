/*
 * Checks how backend answers become pairing states and error texts, and how typed codes are
 * formatted. The API runs on a fake whose `get` and `post` share one fixed answer, so a test sets
 * status and body once and can then read the requested paths.
 */
import { expect, it } from 'vitest';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { Failure } from '#platform/contract.ts';
import { pairingCodeOf, pairingCodeSoFar, pairingErrorText, TvPairingApi } from './tv_pairing_api.ts';

/** A fake backend with a fixed response; `paths` records the requests. */
function open(status: number, body: unknown) {
  const paths: string[] = [];
  const answer = async (path: string) => {
    paths.push(path);
    return { status, json: () => body } as WholeAnswer;
  };
  return { paths, pairing: new TvPairingApi({ get: answer, post: answer }) };
}

// A 404 counts as expired before its body is read. A validated status without both tokens still
// counts as waiting, so polling goes on.
it.each([
  [404, 'no JSON', { kind: 'expired' }],
  [200, { status: 'expired' }, { kind: 'expired' }],
  [200, { status: 'waiting' }, { kind: 'waiting' }],
  [200, { status: 'validated', accessToken: 'a' }, { kind: 'waiting' }],
  [
    200,
    { status: 'validated', accessToken: 'a', refreshToken: 'r' },
    { kind: 'validated', refreshToken: 'r' },
  ],
])('a status answered with %i and %j is %j', async (status, data, expected) => {
  const { pairing } = open(status, { success: true, data });
  expect(await pairing.readStatus('ABCD-1234')).toEqual(expected);
});

it.each([
  [409, 'pairing.codeAlreadyUsed', 'pairing.codeAlreadyUsed'],
  [500, 'pairing.validateFailed', 'pairing.connectionError'],
  [200, 'pairing.validateFailed', 'pairing.connectionError'],
])('a code refused with %i reads "%s" on the phone', async (status, onPhone, onTelevision) => {
  const { pairing, paths } = open(status, []);
  // The rejection becomes a value here. Had the call succeeded, `refusal` would be undefined and
  // the phone would read 'pairing.connectionError', which none of the rows expects.
  const refusal = await pairing.validateCode('../a?b').catch((error) => error);
  // Scanned or typed input must stay a single path segment.
  expect(paths).toEqual(['/tv/pair/..%2Fa%3Fb/validate']);
  expect(pairingErrorText(refusal, 'phone')).toBe(onPhone);
  expect(pairingErrorText(refusal, 'television')).toBe(onTelevision);
  // A timeout means that nobody answered, so even the phone blames the connection.
  expect(pairingErrorText(new Failure('timeout'), 'phone')).toBe('pairing.connectionError');
});

// Only exactly eight characters are regrouped by `pairingCodeOf`; nine stay as typed, while
// `pairingCodeSoFar` cuts them to eight.
it.each([
  [' ab-cd12-34 ', 'ABCD-1234', 'ABCD-1234'],
  ['abcd', 'ABCD', 'ABCD'],
  ['abcd-1', 'ABCD-1', 'ABCD-1'],
  ['abcd-12345', 'ABCD-12345', 'ABCD-1234'],
])('reads the code "%s" as %s, and while it is typed as %s', (typed, code, soFar) => {
  expect([pairingCodeOf(typed), pairingCodeSoFar(typed)]).toEqual([code, soFar]);
});
