/*
 * Drives the pairing store on fake time with a backend whose status answers the test releases by
 * hand. That makes it possible to answer a poll after its code has been replaced, and to measure
 * the pauses between polls exactly.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { Failure } from '#platform/contract.ts';
import { type PairingStatus, pairingCodeOf } from '../services/tv_pairing_api.ts';
import { TvPairing } from './tv_pairing.ts';

// The fake clock also replaces `Date`, which `open` uses to time the polls.
beforeEach(() => void vi.useFakeTimers());

/** A fake backend that issues the codes A, B, C…; each status request waits until the test resolves it. */
function open() {
  const codes = ['A', 'B', 'C'];
  const polls: { code: string; at: number; answer: (status: PairingStatus | Failure) => void }[] = [];
  const signIns: string[] = [];
  const begin = Date.now();
  const pairing = new TvPairing(
    {
      createCode: async () => ({ code: codes.shift()!, qrData: '' }),
      readStatus: (code) =>
        new Promise((resolve, reject) =>
          polls.push({
            code,
            at: (Date.now() - begin) / 1000,
            // A `Failure` rejects the request as a network error would; any other value is its
            // answer.
            answer: (status) => (status instanceof Failure ? reject(status) : resolve(status)),
          }),
        ),
    },
    async (refreshToken) => void signIns.push(refreshToken),
  );
  pairing.start();
  const shown = () => (pairing.state.kind === 'waiting' ? pairing.state.code : pairing.state.kind);
  return { pairing, polls, signIns, shown };
}

it('an expired code gives way to a new one, and late answers to the old one change nothing', async () => {
  const { pairing, polls, signIns, shown } = open();
  await vi.advanceTimersByTimeAsync(3000);
  polls[0]!.answer({ kind: 'expired' });
  await vi.advanceTimersByTimeAsync(0);
  expect(shown()).toBe('B');

  await vi.advanceTimersByTimeAsync(3000);
  // Replaces B with C while the poll for B is still open. The approval of B that follows must
  // neither sign in nor change the code shown.
  pairing.start();
  await vi.advanceTimersByTimeAsync(0);
  polls[1]!.answer({ kind: 'validated', refreshToken: 'of B' });
  await vi.advanceTimersByTimeAsync(2999);
  expect(shown()).toBe('C');
  expect(signIns).toEqual([]);
  // C is polled 3000 ms after it was issued, so at 2999 ms only A and B have been asked about.
  expect(polls).toHaveLength(2);

  await vi.advanceTimersByTimeAsync(1);
  polls[2]!.answer({ kind: 'validated', refreshToken: 'of C' });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(polls.map(({ code }) => code)).toEqual(['A', 'B', 'C']);
  expect(signIns).toEqual(['of C']);
});

it('asks more seldom while nobody answers, and gives up at the sixth failure in a row', async () => {
  const { polls, shown } = open();
  for (let failure = 0; failure < 6; failure++) {
    // Steps of one second hit each poll at the moment it is sent, because the pauses are whole
    // seconds.
    while (polls.length === failure) await vi.advanceTimersByTimeAsync(1000);
    expect(shown()).toBe('A');
    polls.at(-1)!.answer(new Failure('timeout'));
  }
  await vi.advanceTimersByTimeAsync(60_000);
  // The pauses are 3, 6, 12 and 24 seconds, then stay at 24. The sixth failure at 93 seconds ends
  // the polling, so the minute before this line adds no request.
  expect(polls.map(({ at }) => at)).toEqual([3, 9, 21, 45, 69, 93]);
  expect(shown()).toBe('failed');
});

it.each([
  [' abcd1234 ', 'ABCD-1234'],
  ['ab-cd12-34', 'ABCD-1234'],
  ['abc123', 'ABC123'],
])('the code typed as "%s" is %s', (typed, code) => {
  expect(pairingCodeOf(typed)).toBe(code);
});
