/*
 * Drives the pool with fake workers and fake time, so that the spread of jobs, the idle limit and
 * closing can be checked without threads. Each fake worker collects what it is asked until the
 * test calls `answerAll`.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { setHostKnown } from '#platform/known_host.ts';
import { type FromWorker, type Introduction, type ToWorker, WorkerPool } from './worker_pool.ts';

/** Answers when the test says so. */
class SlowWorker {
  onmessage: (event: { data: FromWorker }) => void = () => {};
  readonly asked: ToWorker[] = [];
  isEnded = false;

  postMessage(message: Introduction | ToWorker) {
    // The introduction has no id and is left out, so the counts below are of jobs alone.
    if ('id' in message) this.asked.push(message);
  }
  answerAll() {
    // The id serves as the answer, which lets a test see that no two jobs shared one.
    for (const { id } of this.asked.splice(0)) this.onmessage({ data: { id, kind: 'answer', answer: id } });
  }
  terminate() {
    this.isEnded = true;
  }
}
let workers: SlowWorker[];
let pool: WorkerPool;
beforeEach(() => {
  vi.useFakeTimers();
  workers = [];
  pool = new WorkerPool(() => {
    workers.push(new SlowWorker());
    return workers.at(-1) as unknown as Worker;
  }, 'greeting');
});
const run = () => pool.start('job', null, new AbortController().signal, () => {});

it('spreads jobs over a few workers and ends those that have nothing to do', async () => {
  const jobs = [run(), run(), run(), run(), run()];
  // The first three jobs each start a worker; the fourth and fifth go to the first two, as three
  // is the limit.
  expect(workers.map(({ asked }) => asked.length)).toEqual([2, 2, 1]);
  for (const worker of workers) worker.answerAll();
  expect(new Set(await Promise.all(jobs)).size).toBe(5);

  const later = run();
  vi.advanceTimersByTime(60_000);
  // The later job went to the first worker and stopped its idle timer, while the other two passed
  // their 10 s.
  expect(workers.map(({ isEnded }) => isEnded)).toEqual([false, true, true]);
  workers[0]!.answerAll();
  await later;
  vi.advanceTimersByTime(60_000);
  expect(workers[0]!.isEnded).toBe(true);
});

it('loads no worker while the host is lost, because another program may have its port', async () => {
  const connection = {};
  setHostKnown(connection, false);
  // With no worker running, `start` waits for the host before it creates one.
  const job = run();
  await vi.advanceTimersByTimeAsync(1000);
  expect(workers).toEqual([]);
  setHostKnown(connection, true);
  await vi.advanceTimersByTimeAsync(0);
  workers[0]!.answerAll();
  await job;
});

it('tells those who wait when it is closed', async () => {
  const job = run();
  pool.dispose();
  await expect(job).rejects.toMatchObject({ code: 'closed' });
  expect(workers[0]!.isEnded).toBe(true);
  // Rejecting the last job sets an idle timer, so the pool must clear it after the rejections, not
  // before.
  expect(vi.getTimerCount()).toBe(0);
});
