import { type ChildProcess, fork } from 'node:child_process';
import { Failure, type PictureBox } from '#platform/contract.ts';
import type { ShrinkRequest, ShrinkResponse } from './picture_process.ts';

/** Longer than the process's own timeout. */
const LONGEST_MS = 15_000;
/** The process exits after this idle time to free its 60 MB. */
const IDLE_MS = 120_000;

/** The process ended before it answered. */
const LOST = Symbol('lost');
type Answer = ShrinkResponse['picture'] | typeof LOST;

/** Client of the picture process, which starts with the first picture and again after a crash. */
export class PictureShrinker {
  #child: ChildProcess | null = null;
  #isClosed = false;
  #lastId = 0;
  #idle?: NodeJS.Timeout;
  #silence?: NodeJS.Timeout;
  /**
   * Pictures that were lost with the process are tried again one by one, because one
   * of them may have ended it.
   */
  #retries: Promise<unknown> = Promise.resolve();
  readonly #asked = new Map<number, (answer: Answer) => void>();

  async shrink(file: Uint8Array, box: PictureBox) {
    let picture = await this.#ask(file, box);
    if (picture === LOST) {
      const retry = this.#retries.then(() => this.#ask(file, box));
      this.#retries = retry;
      picture = await retry;
    }
    // The process was too busy, or this picture ended it.
    if (picture === LOST || picture === undefined) throw new Failure('timeout');
    if (!picture) throw new Failure('format', 'not a picture');
    return picture;
  }

  close() {
    this.#isClosed = true;
    this.#end();
  }

  async #ask(file: Uint8Array, box: PictureBox) {
    if (this.#isClosed) return LOST;
    this.#child ??= this.#start();
    const child = this.#child;
    const id = ++this.#lastId;
    const answer = await new Promise<Answer>((resolve) => {
      this.#asked.set(id, resolve);
      if (this.#asked.size === 1) this.#watch();
      child.send({ id, file, box } satisfies ShrinkRequest, () => {
        // The exit handler settles all pending requests.
      });
    });
    this.#asked.delete(id);
    this.#watch();
    return answer;
  }

  /**
   * A process that answers nothing for so long hangs. Pictures may wait for longer, as large ones take turns.
   */
  #watch() {
    clearTimeout(this.#silence);
    clearTimeout(this.#idle);
    if (this.#asked.size > 0) this.#silence = setTimeout(() => this.#end(), LONGEST_MS);
    else this.#idle = setTimeout(() => this.#end(), IDLE_MS).unref();
  }

  #end() {
    clearTimeout(this.#idle);
    clearTimeout(this.#silence);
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
      for (const answer of this.#asked.values()) answer(LOST);
    };
    child.once('exit', end).once('error', end);
    return child;
  }
}
