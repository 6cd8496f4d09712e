import { type ChildProcess, fork } from 'node:child_process';
import { Failure, type PictureBox } from '#platform/contract.ts';
import type { ShrinkRequest, ShrinkResponse } from './picture_process.ts';

/** Longer than the process's own timeout, so reaching this means that it hangs. */
const LONGEST_MS = 15_000;
/** The process exits after this idle time to free its 60 MB. */
const IDLE_MS = 120_000;

/** Client of the picture process, which starts with the first picture and again after a crash. */
export class PictureShrinker {
  #child: ChildProcess | null = null;
  #lastId = 0;
  #idle?: NodeJS.Timeout;
  readonly #asked = new Map<number, (picture: ShrinkResponse['picture']) => void>();

  async shrink(file: Uint8Array, box: PictureBox) {
    this.#child ??= this.#start();
    const child = this.#child;
    const id = ++this.#lastId;
    clearTimeout(this.#idle);
    const limit = setTimeout(() => child.kill('SIGKILL'), LONGEST_MS);
    const picture = await new Promise<ShrinkResponse['picture']>((resolve) => {
      this.#asked.set(id, resolve);
      child.send({ id, file, box } satisfies ShrinkRequest, () => {
        // The exit handler settles all pending requests.
      });
    });
    clearTimeout(limit);
    this.#asked.delete(id);
    if (this.#asked.size === 0) this.#idle = setTimeout(() => this.close(), IDLE_MS).unref();
    // The process was too busy, or another picture crashed it.
    if (picture === undefined) throw new Failure('timeout');
    if (!picture) throw new Failure('format', 'not a picture');
    return picture;
  }

  close() {
    clearTimeout(this.#idle);
    this.#child?.kill('SIGKILL');
  }

  #start() {
    const child = fork(new URL('./picture_process.ts', import.meta.url), {
      serialization: 'advanced',
      // The image libraries print a warning for every slightly damaged file.
      stdio: 'ignore',
      env: { ...process.env, MALLOC_ARENA_MAX: '2' },
    });
    child.on('message', ({ id, picture }: ShrinkResponse) => this.#asked.get(id)?.(picture));
    const end = () => {
      if (this.#child !== child) return;
      this.#child = null;
      for (const answer of this.#asked.values()) answer(undefined);
    };
    child.once('exit', end).once('error', end);
    return child;
  }
}
