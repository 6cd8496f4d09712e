import { setTimeout as wait } from 'node:timers/promises';
import type { Browser, CDPSession } from '@playwright/test';
import type { HostProcess } from '../e2e/support/host_process.ts';

interface Evaluated {
  result?: { result: { value: unknown }; exceptionDetails?: unknown };
}

/**
 * A page that Playwright does not instrument. For its own pages, Playwright receives every door message as
 * base64, which takes 1.5 s and more for each 90 MB, and keeps a copy of every answer, which doubles a start.
 */
export class UnwatchedPage {
  #lastId = 0;

  private constructor(
    private readonly session: CDPSession,
    private readonly sessionId: string,
  ) {}

  /** Resolves when the page has set the global of that name. */
  static async open(browser: Browser, host: HostProcess, path: string, globalName: string) {
    const session = await browser.newBrowserCDPSession();
    const url = `${host.origin}${path}${new URL(host.address).search}`;
    const { targetId } = await session.send('Target.createTarget', { url });
    const { sessionId } = await session.send('Target.attachToTarget', { targetId });
    const page = new UnwatchedPage(session, sessionId);
    // Evaluation fails while the page navigates.
    const isReady = () => page.evaluate((name) => name in globalThis, globalName).catch(() => false);
    for (let tries = 0; !(await isReady()); tries++) {
      if (tries > 300) throw new Error(`${path} did not start.`);
      await wait(100);
    }
    return page;
  }

  /** Argument and result travel as JSON. */
  async evaluate<Argument, Result>(run: (argument: Argument) => Result, argument: Argument) {
    const { session, sessionId } = this;
    const id = ++this.#lastId;
    const answered = new Promise<Evaluated>((resolve) => {
      session.on('Target.receivedMessageFromTarget', ({ message }) => {
        const answer = JSON.parse(message);
        if (answer.id === id) resolve(answer);
      });
    });
    const expression = `(${run})(${JSON.stringify(argument)})`;
    const params = { expression, awaitPromise: true, returnByValue: true };
    const message = JSON.stringify({ id, method: 'Runtime.evaluate', params });
    await session.send('Target.sendMessageToTarget', { sessionId, message });
    const answer = await answered;
    if (!answer.result || answer.result.exceptionDetails) throw new Error(JSON.stringify(answer));
    return answer.result.result.value as Awaited<Result>;
  }
}
