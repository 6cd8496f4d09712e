import { readFile, rename, writeFile } from 'node:fs/promises';
import { Failure } from '#platform/contract.ts';
import type { DesktopAction } from '../start/link_schemes.ts';
import { JoinedWrites } from '../storage/joined_writes.ts';
import type { ChannelMethods } from './channels.ts';

interface Entry extends DesktopAction {
  readonly id: string;
}

/** Ten titles and the last channel. */
const MOST_ENTRIES = 11;
const LONGEST_NAME = 80;
/** A link becomes an argument of a command, so only the forms that the application writes are accepted. */
const CONTENT_LINK = /^korvello:\/\/content\/(movie|series|live)\/-?\d+(\?[\w=&%+*.-]*)?$/;

/**
 * The Watch Next row: what the viewer can resume from outside the application. On Linux its entries become
 * the actions of the desktop entry, which launchers show as a context menu.
 */
export class WatchNextRow {
  #entries: readonly Entry[] = [];
  #show: (actions: readonly DesktopAction[]) => Promise<void> = async () => {};
  readonly #writes = new JoinedWrites(() => this.#write());

  private constructor(private readonly path: string) {}

  static async open(path: string) {
    const row = new WatchNextRow(path);
    // A missing or damaged file loses nothing for long: the page publishes the row after every load.
    const stored: unknown = await readFile(path, 'utf8')
      .then(JSON.parse)
      .catch(() => []);
    if (Array.isArray(stored)) row.#entries = stored.filter(isEntry);
    return row;
  }

  /** Calls `show` now and after every change. */
  showWith(show: (actions: readonly DesktopAction[]) => Promise<void>) {
    this.#show = show;
    return this.#writes.request();
  }

  readonly methods: ChannelMethods = {
    publishWatchNext: (argument) => {
      const { internalId: id, title, episodeLabel, deeplink: link } = Object(argument);
      const label = [title, episodeLabel].filter((part) => typeof part === 'string' && part).join(' · ');
      const entry = { id, name: [...label].slice(0, LONGEST_NAME).join(''), link };
      if (!isEntry(entry)) throw new Failure('format', 'not a Watch Next entry');
      return this.#set([entry, ...this.#entries.filter((each) => each.id !== id)]);
    },
    removeWatchNext: (argument) =>
      this.#set(this.#entries.filter(({ id }) => id !== Object(argument).internalId)),
    reconcileWatchNext: (argument) => {
      const { keepIds } = Object(argument);
      if (!Array.isArray(keepIds)) throw new Failure('format', 'keepIds is not a list');
      return this.#set(
        [...new Set(keepIds)].flatMap((id) => this.#entries.find((entry) => entry.id === id) ?? []),
      );
    },
  };

  close() {
    return this.#writes.idle();
  }

  async #set(entries: readonly Entry[]) {
    if (JSON.stringify(entries) === JSON.stringify(this.#entries)) return;
    this.#entries = entries;
    await this.#writes.request();
  }

  async #write() {
    // Only the output is limited: a sync publishes its entries before it says which old ones go.
    const entries = this.#entries.slice(0, MOST_ENTRIES);
    await writeFile(`${this.path}.new`, JSON.stringify(entries), { mode: 0o600 });
    await rename(`${this.path}.new`, this.path);
    await this.#show(entries);
  }
}

function isEntry(value: unknown): value is Entry {
  const { id, name, link } = Object(value);
  return (
    typeof id === 'string' &&
    typeof name === 'string' &&
    name.trim() !== '' &&
    typeof link === 'string' &&
    CONTENT_LINK.test(link)
  );
}
