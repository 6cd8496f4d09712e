import { startTransition, useEffect, useMemo, useState } from 'react';
import { reportBug } from '#core/services/failure.ts';
import { type SlicedWork, TimeSlices } from '#core/time_slices.ts';

/** Lists up to this length are handled without an interruption. */
export const STEP = 1024;

export function* mapInSteps<Item, Result>(
  items: ArrayLike<Item>,
  map: (item: Item) => Result,
): SlicedWork<Result[]> {
  // An array that grows is copied again and again, which takes 10 ms at a time.
  const results = new Array<Result>(items.length);
  for (let at = 0; at < items.length; at++) {
    if (at > 0 && at % STEP === 0) yield;
    results[at] = map(items[at]!);
  }
  return results;
}

/**
 * A stable merge sort. `Array.sort` cannot be interrupted, and blocks the page on a whole catalogue. Numbers are
 * moved in place of the items, because half-sorted lists of these keep the garbage collector busy for 20 ms.
 */
export function* sortInSteps<Item>(
  items: readonly Item[],
  compare: (a: Item, b: Item) => number,
): SlicedWork<Item[]> {
  const places = yield* sortPlaces(items.length, (a, b) => compare(items[a]!, items[b]!));
  return yield* mapInSteps(places, (place) => items[place]!);
}

/** Returns the numbers from 0 up to `count` in the order that `compare` gives them. */
export function* sortPlaces(
  count: number,
  compare: (a: number, b: number) => number,
): SlicedWork<Uint32Array> {
  let sorted = new Uint32Array(count);
  let merged = new Uint32Array(count);
  for (let start = 0; start < count; start += STEP) {
    if (start > 0) yield;
    const run = sorted.subarray(start, start + STEP);
    for (let at = 0; at < run.length; at++) run[at] = start + at;
    run.sort((a, b) => compare(a, b) || a - b);
  }
  for (let length = STEP; length < count; length *= 2) {
    for (let start = 0; start < count; start += 2 * length) {
      const middle = Math.min(start + length, count);
      const end = Math.min(middle + length, count);
      for (let at = start, left = start, right = middle; at < end; at++) {
        if (at % (8 * STEP) === 0) yield;
        const takesLeft = right === end || (left < middle && compare(sorted[left]!, sorted[right]!) <= 0);
        merged[at] = sorted[takesLeft ? left++ : right++]!;
      }
    }
    [sorted, merged] = [merged, sorted];
  }
  return sorted;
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
      const { step } = job;
      if (isCurrent && step.done) startTransition(() => setResult(step.value));
    })().catch(reportBug);
    return () => {
      isCurrent = false;
    };
  }, [job]);
  return job.step.done ? job.step.value : result;
}
