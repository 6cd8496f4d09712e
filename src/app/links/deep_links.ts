import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { openAccountLink } from '#features/accounts';
import { openNextUpPage } from '#features/agenda';
import type { Services } from '../services.ts';
import type { LinkTarget } from './link_target.ts';

const PAUSE_MS = 2500;
const MOST_ATTEMPTS = 12;
const log = createLog('DeepLink');

interface Pending {
  link: URL;
  /** How many attempts found the data still missing. */
  attempts: number;
  isWaitingForShell: boolean;
}

/**
 * Opens links into the application, including the one that started it. One link at a time can wait: first for
 * a main shell, which may take a sign-in, and then up to half a minute for its data.
 */
export class DeepLinks {
  readonly #services: Services;
  readonly #stopListening: (() => void)[] = [];
  #targets: Readonly<Record<string, LinkTarget>> = {};
  #pending: Pending | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(services: Services) {
    this.#services = services;
  }

  /** Starts listening for links from the platform. */
  start(targets: Readonly<Record<string, LinkTarget>>) {
    this.#targets = targets;
    const { platform, destinations, session } = this.#services;
    const take = async () => {
      for (const link of await platform.device.takeLinks()) await this.handleDeepLink(link);
    };
    const takeAll = () => void take().catch(ignoreExpectedFailure);
    this.#stopListening.push(
      platform.device.onLink(takeAll),
      destinations.subscribe(() => {
        if (destinations.hasShell && this.#pending?.isWaitingForShell) void this.#open(this.#pending);
      }),
      // It was meant for the user who left.
      session.signOutEvents.listen((cause) => cause === 'user' && this.#drop()),
    );
    takeAll();
  }

  /** Ignores links that are malformed or that no feature handles. */
  async handleDeepLink(text: string) {
    if (await openAccountLink(this.#services, text)) return;
    const link = URL.canParse(text) ? new URL(text) : null;
    if (link?.protocol !== 'korvello:' || !this.#targetOf(link)) return;
    this.#drop();
    this.#pending = { link, attempts: 0, isWaitingForShell: false };
    await this.#open(this.#pending);
  }

  dispose() {
    this.#drop();
    for (const stop of this.#stopListening) stop();
  }

  /** The longer prefix wins: "content/live" before "content". */
  #targetOf({ host, pathname }: URL) {
    const [first = ''] = pathname.split('/').filter(Boolean);
    for (const name of [`${host}/${first}`, host])
      if (Object.hasOwn(this.#targets, name)) return this.#targets[name];
    return undefined;
  }

  async #open(pending: Pending) {
    const target = this.#targetOf(pending.link)!;
    if (!target.isImmediate && !this.#services.destinations.hasShell) {
      pending.isWaitingForShell = true;
      return;
    }
    pending.isWaitingForShell = false;
    const answer = await this.#ask(target, pending);
    // Another link came in the meantime, or the user left.
    if (this.#pending !== pending) return;
    if (answer === 'later' && pending.attempts++ < MOST_ATTEMPTS) {
      this.#timer = setTimeout(() => void this.#open(pending), PAUSE_MS);
      return;
    }
    this.#drop();
    if (!answer) return;
    log(`given up: ${pending.link.host}${pending.link.pathname}`);
    if (pending.link.searchParams.get('fb') === 'nextup') void openNextUpPage(this.#services);
  }

  async #ask(target: LinkTarget, { link, attempts }: Pending) {
    try {
      return await target.open(link, this.#services, attempts);
    } catch (error) {
      // An invitation's code is stored for the next sign-in, and any other link can be tapped again.
      ignoreExpectedFailure(error);
      return undefined;
    }
  }

  #drop() {
    clearTimeout(this.#timer);
    this.#pending = null;
  }
}
