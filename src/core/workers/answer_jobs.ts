/*
 * Receives jobs as messages, runs them side by side and posts back items, answers and failures
 * under the job's id. The greeting has to come before the first job, since that job opens the one
 * connection which later jobs share.
 */
import { Failure } from '#platform/contract.ts';
import { withFetchedFiles } from '#platform/fetched_files.ts';
import { openDoor } from '#platform/open_door.ts';
import { PageEvents } from '#platform/page_events.ts';
import { createFiles, createHttp } from '#platform/platform.ts';
import { connectLog } from '../log.ts';
import { finishJob, type Jobs } from './jobs.ts';
import type { FromWorker, Introduction, ToWorker } from './worker_pool.ts';

/** The entry point of a worker: runs these jobs for the page that started it. */
export function answerJobs(jobs: Jobs) {
  let greeting = '';
  // Holds the promise, not its result, so that jobs arriving during the connecting wait for the
  // same attempt.
  let connection: ReturnType<typeof connect> | null = null;
  /** The job that needed the connection reports that it failed, and the next job tries again. */
  const connected = () => {
    connection ??= connect(greeting).catch((error) => {
      connection = null;
      throw error;
    });
    return connection;
  };
  const running = new Map<number, AbortController>();

  self.onmessage = async ({ data }: MessageEvent<Introduction | ToWorker>) => {
    if ('greeting' in data) {
      greeting = data.greeting;
      return;
    }
    const { id, name } = data;
    // A cancellation may cross with the answer; the id is then gone and nothing happens.
    if (name === null) return running.get(id)?.abort();
    const stop = new AbortController();
    // Registered before the wait for the connection, so a job cancelled meanwhile starts with a
    // signal that is already aborted.
    running.set(id, stop);
    try {
      const tools = { ...(await connected()), signal: stop.signal };
      const answer = await finishJob(jobs[name]!, data.input, tools, (items) =>
        send({ id, kind: 'items', items }),
      );
      // Inside the `try`, so that an answer that cannot be cloned is reported as a failure.
      send({ id, kind: 'answer', answer });
    } catch (error) {
      // Cloning would lose the class, so code and message travel separately and the pool builds a
      // new `Failure`.
      if (error instanceof Failure) send({ id, kind: 'failed', code: error.code, error: error.message });
      else send({ id, kind: 'failed', code: null, error });
    } finally {
      running.delete(id);
    }
  };
}

async function connect(greeting: string) {
  const events = new PageEvents();
  const { host } = await openDoor(events, `ws://${location.host}/door`, greeting);
  connectLog(host, host.launchFacts());
  return { http: createHttp(host, events), files: withFetchedFiles(createFiles(host)) };
}

function send(message: FromWorker) {
  self.postMessage(message);
}
