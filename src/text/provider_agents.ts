import { meaningOfRefusal } from './refusals.ts';

/** User agents of well-known players. Some providers refuse all but one of them. */
export const providerUserAgents = [
  'RIRIVaduvedo/1.0',
  'TiviMate/4.5.0',
  'Mozilla/5.0 (QtEmbedded; U; Linux; C)',
  'VLC/3.0.20 LibVLC/3.0.20',
] as const;

/**
 * How servers refuse players that they do not know, such as with 461 or 884. For checks and lists, which are few:
 * another name may help.
 */
export const isRefusal = (status: number) => meaningOfRefusal(status) === 'refused' || status >= 600;
/** Of guides there are thousands of requests, and each would be repeated under every name. */
const REFUSALS_OF_GUIDES = [403, 406, 418, 451];

interface ListAnswer {
  status: number;
  /** A blank answer or a web page. */
  isPage: boolean;
}

interface AskOptions {
  isList?: boolean;
  /** Another address of the same provider. The player's name that worked there is tried first. */
  sameAs?: string | undefined;
  hasTime?: () => boolean;
}

/**
 * As which player each provider has answered. Share one, so that the lists are fetched under
 * the name that a check found.
 */
export class KnownPlayers {
  readonly #names = new Map<string, string>();

  nameFor(address: string) {
    return this.#names.get(hostOf(address));
  }
  remember(address: string, name: string) {
    this.#names.set(hostOf(address), name);
  }
  forget() {
    this.#names.clear();
  }

  /**
   * Tries one name after another while the provider refuses, and returns the last response. Some servers
   * refuse unknown players with a blank answer, a web page, status 404 or a closed connection. For checks and
   * lists, which have no other reason to fail like that, these count as refusals until one name has worked.
   */
  async ask<Answer extends ListAnswer>(
    address: string,
    ask: (userAgent: string) => Promise<Answer>,
    { isList = true, sameAs = address, hasTime = () => true }: AskOptions = {},
  ): Promise<Answer> {
    const known = this.nameFor(address) ?? this.nameFor(sameAs);
    const isPicky = isList && !known;
    const names = new Set([known ?? providerUserAgents[0], ...providerUserAgents]);
    let last: Answer | null = null;
    let failure: unknown;
    for (const name of names) {
      if ((last || failure) && !hasTime()) break;
      try {
        last = await ask(name);
      } catch (error) {
        failure = error;
        if (last || !isPicky || !isClosed(error)) break;
        continue;
      }
      const isAnswer = last.status < 300 && !last.isPage;
      if (isAnswer && isList) this.remember(address, name);
      const isRefused = isList ? isRefusal(last.status) : REFUSALS_OF_GUIDES.includes(last.status);
      if (isAnswer || !(isRefused || (isPicky && mayBeRefusal(last)))) break;
    }
    if (!last) throw failure;
    return last;
  }
}

export const mayBeRefusal = ({ status, isPage }: ListAnswer) => status === 404 || (status < 300 && isPage);

const hostOf = (address: string) => (URL.canParse(address) ? new URL(address).host : address);

const isClosed = (error: unknown) => error instanceof Error && 'code' in error && CLOSED.includes(error.code);
const CLOSED: readonly unknown[] = ['reset', 'socket'];
