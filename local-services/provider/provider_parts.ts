import type { Context } from 'hono';
import type { Catalogue } from './catalogue/catalogue.ts';
import type { ProviderClock } from './clock.ts';
import type { Studio } from './media/studio.ts';
import type { Viewers } from './viewers.ts';

export interface ProviderParts {
  catalogue: Catalogue;
  viewers: Viewers;
  clock: ProviderClock;
  studio: Studio;
  /** Origin of the pictures of the invented world; empty without any. */
  pictures: () => string;
  troubles: Troubles;
}

/** Misbehaviour of real providers that tests can switch on. */
export interface Troubles {
  /** Callers whose "User-Agent" contains one of these are refused with 403. */
  refusedAgents: string[];
  /** Channels stay connected but send nothing. */
  isFrozen: boolean;
  /** The portal files its series among its films. */
  filmsHoldSeries: boolean;
  /** On the portal, a handshake ends the session that the same set-top box had. */
  hasOneTokenPerBox: boolean;
}

/** Returns the provider's origin, with the host name that the caller used. */
export const originOf = (context: Context) => new URL(context.req.url).origin;

/** Returns an empty text for an empty path, as lists have it in place of a picture. */
export const pictureOf = ({ pictures }: ProviderParts, path: string, width = 'w500') =>
  path && pictures() && `${pictures()}/t/p/${width}${path}`;
