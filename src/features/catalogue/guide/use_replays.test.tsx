import { renderHook, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { CatchUpEntry } from './catch_up.ts';
import { useReplays } from './use_replays.ts';

const [news, film] = ['News', 'Film'].map((title) => ({ title }) as CatchUpEntry);

/** A provider whose answer for each channel the test gives. */
function watch(ended: readonly CatchUpEntry[] = []) {
  const answers = new Map<number, (entries: readonly CatchUpEntry[] | null) => void>();
  const liveTv = {
    endedProgrammesOf: () => ended,
    buildCatchupList: (streamId: number) =>
      new Promise<readonly CatchUpEntry[] | null>((answer) => answers.set(streamId, answer)),
  };
  const { result, rerender } = renderHook(({ streamId }) => useReplays(liveTv, streamId), {
    initialProps: { streamId: 1 as number | undefined },
  });
  return { list: () => result.current, zapTo: (streamId?: number) => rerender({ streamId }), answers };
}

it("shows the guide's ended programmes until the provider's list arrives", async () => {
  const { list, answers } = watch([news!]);
  expect(list()).toEqual({ kind: 'entries', entries: [news] });
  answers.get(1)!([news!, film!]);
  await waitFor(() => expect(list()).toEqual({ kind: 'entries', entries: [news, film] }));
});

it.each([
  [null, 'failed'],
  [[], 'none'],
] as const)('says that there are none only when the provider says so: %j', async (answer, kind) => {
  const { list, answers } = watch();
  expect(list()).toEqual({ kind: 'loading' });
  answers.get(1)!(answer);
  await waitFor(() => expect(list()).toEqual({ kind }));
});

it('never shows the replays of the channel before', async () => {
  const { list, zapTo, answers } = watch();
  zapTo(2);
  answers.get(1)!([news!]);
  answers.get(2)!([film!]);
  await waitFor(() => expect(list()).toEqual({ kind: 'entries', entries: [film] }));
  zapTo(undefined);
  expect(list()).toEqual({ kind: 'none' });
});
