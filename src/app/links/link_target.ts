import type { Services } from '../services.ts';

/**
 * Opens what a link names. 'later' when the data for it are still loading: it is asked again every 2.5 s for half a
 * minute.
 */
export type OpenLink = (link: URL, services: Services) => LinkAnswer | Promise<LinkAnswer>;
type LinkAnswer = 'later' | undefined;

export interface LinkTarget {
  open: OpenLink;
  /** Needs nobody signed in, and no main shell to lie above. */
  isImmediate?: true;
}
