import { fork } from 'node:child_process';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { GuideAnswer, GuideQuestion, GuideSummary, RecordedProgrammes } from './guide_process.ts';

/** Tests of pages would turn a literal `new URL` into a web address. */
const fileBeside = (name: string) => new URL(name, import.meta.url);
/** In megabytes. A guide of 305 MB needs about 160 for 2,000 channels. */
const MOST_MEMORY = 600;
/** In megabytes. More room for short-lived objects costs 50 MB and saves no time. */
const YOUNG_MEMORY = 2;

/**
 * Reads an XMLTV guide in another process. `take` receives the programmes of one of its channels, or of an hour, at a
 * time. A guide that breaks off is read as far as it came.
 */
export async function readGuide(
  body: AsyncIterable<Uint8Array>,
  question: GuideQuestion,
  take: (record: string, programmes: RecordedProgrammes) => Promise<unknown>,
) {
  const child = fork(fileBeside('./guide_process.ts'), {
    serialization: 'advanced',
    stdio: ['pipe', 'ignore', 'ignore', 'ipc'],
    execArgv: [
      ...process.execArgv,
      `--max-old-space-size=${MOST_MEMORY}`,
      `--max-semi-space-size=${YOUNG_MEMORY}`,
    ],
    env: { ...process.env, MALLOC_ARENA_MAX: '2' },
  });
  try {
    let summary: GuideSummary | undefined;
    const taken: Promise<unknown>[] = [];
    const ended = new Promise<void>((resolve, reject) => {
      child.once('error', reject).once('close', () => resolve());
      child.on('message', (answer: GuideAnswer) => {
        if ('channels' in answer) summary = answer;
        else taken.push(take(answer.record, answer.programmes).catch(reject));
      });
    });
    child.send(question);
    // The process may have read enough before the end, for example of a .zip file. Its summary says what it has.
    const sent = pipeline(Readable.from(untilItBreaks(body)), child.stdin!).catch(() => {});
    await Promise.all([sent, ended]);
    await Promise.all(taken);
    if (!summary) throw new Error('The process that reads the guide has ended');
    return summary;
  } finally {
    child.kill('SIGKILL');
  }
}

async function* untilItBreaks(body: AsyncIterable<Uint8Array>) {
  try {
    yield* body;
  } catch {
    // The process sees that the end is missing.
  }
}
