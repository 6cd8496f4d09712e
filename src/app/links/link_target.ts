import type { Services } from '../services.ts';

/**
 * Opens the target of a link. Returns 'later' while its data is still loading; it is then retried every 2.5 s
 * for half a minute. After 'missing' the link's fallback opens at once. `attempts` counts the retries so far.
 */
export type OpenLink = (link: URL, services: Services, attempts: number) => LinkAnswer | Promise<LinkAnswer>;
type LinkAnswer = 'later' | 'missing' | undefined;

export interface LinkTarget {
  open: OpenLink;
  /** Opens at once, without waiting for a sign-in or a main shell. */
  isImmediate?: true;
}
