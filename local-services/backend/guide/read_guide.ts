import { fork } from 'node:child_process';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { GuideAnswer, GuideProgramme, GuideQuestion } from './guide_process.ts';

/** Tests of pages would turn a literal `new URL` into a web address. */
const fileBeside = (name: string) => new URL(name, import.meta.url);
/** In megabytes. A guide of 305 MB needs about 160 for 2,000 channels. */
const MOST_MEMORY = 600;
/** In megabytes. More room for short-lived objects costs 50 MB and saves no time. */
const YOUNG_MEMORY = 2;

/**
 * Reads an XMLTV guide in another process. `take` receives the programmes of one of its channels at a time. Returns, for
 * each wanted channel, the guide's name for it, or null when the guide lacks it.
 */
export async function readGuide(
  body: AsyncIterable<Uint8Array>,
  question: GuideQuestion,
  take: (channel: string, programmes: GuideProgramme[]) => Promise<unknown>,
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
    let channels: (string | null)[] | undefined;
    const taken: Promise<unknown>[] = [];
    const ended = new Promise<void>((resolve, reject) => {
      child.once('error', reject).once('close', () => resolve());
      child.on('message', (answer: GuideAnswer) => {
        if ('channels' in answer) channels = answer.channels;
        else taken.push(take(answer.channel, answer.programmes).catch(reject));
      });
    });
    child.send(question);
    await Promise.all([pipeline(Readable.from(body), child.stdin!), ended]);
    await Promise.all(taken);
    if (!channels) throw new Error('The process that reads the guide has ended');
    return channels;
  } finally {
    child.kill('SIGKILL');
  }
}
