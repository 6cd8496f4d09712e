import { randomBytes } from 'node:crypto';
import { existsSync, mkdtempSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { HostFunctions, HttpRequest, LaunchFacts } from '#platform/contract.ts';
import { PageEvents } from '#platform/page_events.ts';
import { createPlatform, type LifecycleState, type Surroundings } from '#platform/platform.ts';
import { createAbilities } from '../abilities.ts';
import { Links } from '../door/links.ts';
import { openFolders } from '../folders.ts';
import { ProviderLines } from '../requests/provider_line.ts';
import { SharedLists } from '../requests/shared_lists.ts';
import { TestTray } from './test_tray.ts';

/** The real host modules in this process, with a data folder of their own. For tests. */
export async function createTestPlatform({
  data = mkdtempSync(join(tmpdir(), 'korvello-test-')),
  launch = {},
  transferSecondMs,
  lists = new SharedLists({ minuteMs: 600 }),
}: {
  data?: string;
  launch?: Partial<LaunchFacts>;
  /** How long a second is for downloads, which else wait for minutes. */
  transferSecondMs?: number;
  /** Pass those of the embedded services, which read the same lists. */
  lists?: SharedLists;
} = {}) {
  const folders = openFolders(data);
  // Tests leave nothing in the keyring of whoever runs them.
  const secretsKey = join(folders.own, 'secrets.key');
  if (!existsSync(secretsKey)) writeFileSync(secretsKey, randomBytes(32));
  const links = new Links();
  const abilities = await createAbilities({
    folders,
    launch: { isTelevision: false, environment: 'production', settings: {}, ...launch },
    quit: () => {},
    links,
    lines: new ProviderLines(),
    lists,
    transferSecondMs,
    doorKey: Promise.resolve({ pagePort: 0, secret: 'test' }),
  });
  const events = new PageEvents();
  const gone = new AbortController();
  const surroundings = new TestSurroundings();
  const { host, underWay } = watched(abilities.connect(events, gone.signal));
  const platform = await createPlatform(host, events, surroundings);
  return {
    ...platform,
    /** Names of the calls that the host has not finished. Requests include their address. */
    callsUnderWay: () => [...underWay.values()],
    data,
    folders,
    events,
    links,
    surroundings,
    /** Ends the host and keeps the data folder: open it again with `data` for a restart. */
    async stop() {
      gone.abort();
      await abilities.close();
    },
    async dispose() {
      await this.stop();
      // A last save may still be writing.
      await rm(data, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}

/** Tracks running calls, so that tests with a fake clock can hold it while the host works in real time. */
function watched(host: HostFunctions) {
  const underWay = new Map<symbol, string>();
  const proxy = new Proxy(host, {
    get(target, name: keyof HostFunctions) {
      const ask = target[name] as (...given: unknown[]) => unknown;
      return (...given: unknown[]) => {
        const answer = ask.apply(target, given);
        if (!(answer instanceof Promise)) return answer;
        const call = Symbol();
        underWay.set(call, name === 'request' ? `request ${(given[1] as HttpRequest).address}` : name);
        const end = () => void underWay.delete(call);
        answer.then(end, end);
        return answer;
      };
    },
  });
  return { host: proxy, underWay };
}

class TestSurroundings implements Surroundings {
  readonly hostGreeting = null;
  readonly tray = new TestTray();
  lifecycle: LifecycleState = 'resumed';
  clipboard = '';
  restarts = 0;
  readonly #listeners = new Set<(state: LifecycleState) => void>();

  onLifecycle(listener: (state: LifecycleState) => void) {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  }

  show(state: LifecycleState) {
    this.lifecycle = state;
    for (const listener of [...this.#listeners]) listener(state);
  }

  restart() {
    this.restarts++;
  }

  close() {
    this.show('detached');
  }

  readClipboard = async () => this.clipboard;
  writeClipboard = async (text: string) => {
    this.clipboard = text;
  };
}
