import { useEffect, useMemo, useState } from 'react';
import { reportBug } from '#core/services/failure.ts';
import { TimeSlices } from '#core/time_slices.ts';

/** Work that yields wherever it may be interrupted. */
export type SlicedWork<Result> = Generator<void, Result>;

/** Lists up to this length are handled without an interruption. */
const STEP = 1024;

export function* mapInSteps<Item, Result>(
  items: readonly Item[],
  map: (item: Item) => Result,
): SlicedWork<Result[]> {
  const results: Result[] = [];
  for (const item of items) {
    if (results.length > 0 && results.length % STEP === 0) yield;
    results.push(map(item));
  }
  return results;
}

/** A stable merge sort. `Array.sort` cannot be interrupted, and blocks the page on a whole catalogue. */
export function* sortInSteps<Item>(
  items: readonly Item[],
  compare: (a: Item, b: Item) => number,
): SlicedWork<Item[]> {
  if (items.length <= STEP) return items.toSorted(compare);
  const middle = items.length >> 1;
  const left = yield* sortInSteps(items.slice(0, middle), compare);
  yield;
  const right = yield* sortInSteps(items.slice(middle), compare);
  const merged: Item[] = [];
  for (let l = 0, r = 0; merged.length < items.length; ) {
    if (merged.length % (8 * STEP) === 0) yield;
    const takesLeft = r === right.length || (l < left.length && compare(left[l]!, right[r]!) <= 0);
    merged.push(takesLeft ? left[l++]! : right[r++]!);
  }
  return merged;
}

/**
 * Runs the work again whenever `start` changes. Short work is done within the render. Longer work continues
 * in time slices, and the previous result, if there is one, is returned meanwhile.
 */
export function useSlicedWork<Result>(start: () => SlicedWork<Result>): Result | undefined {
  const job = useMemo(() => {
    const work = start();
    return { work, step: work.next() };
  }, [start]);
  const [result, setResult] = useState<Result>();
  if (job.step.done && job.step.value !== result) setResult(job.step.value);
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      const slices = new TimeSlices();
      while (isCurrent && !job.step.done) {
        job.step = job.work.next();
        await slices.rest();
      }
      if (isCurrent && job.step.done) setResult(job.step.value);
    })().catch(reportBug);
    return () => {
      isCurrent = false;
    };
  }, [job]);
  return job.step.done ? job.step.value : result;
}
