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

/** Habits of real providers that tests, and `npm run provider`, can switch on. */
export interface Troubles {
  /** Callers whose "User-Agent" contains one of these are refused with 403. */
  refusedAgents: string[];
  /** Channels stay connected but send nothing. */
  isFrozen: boolean;
  /** The portal files its series among its films. */
  filmsHoldSeries: boolean;
  /** On the portal, channels for adults are only in the list of their own category. */
  hidesAdultChannels: boolean;
  /** The portal tells programmes only as a table, a channel and a day at a time. */
  guideIsTable: boolean;
  /** On the portal, a link ends once the same set-top box has asked for another one. */
  hasOneLinkPerBox: boolean;
  /** On the portal, a handshake ends the session that the same set-top box had. */
  hasOneTokenPerBox: boolean;
  /** A new stream ends the oldest one of the account, in place of being refused. Films count as streams, too. */
  endsOldest: boolean;
  /** The server has no Xtream API. */
  lacksApi: boolean;
  /** There are channels only. It is read once, at the start. */
  hasNoTitles: boolean;
  /** No programmes are known. */
  hasNoGuide: boolean;
  /** A list of real names tells the ids of a film database, too. One of invented names always does. */
  namesTmdbIds: boolean;
  /** The M3U list is a gzip file. */
  packsList: boolean;
  /** For so long after a request for the M3U list, the account is refused others. */
  msBetweenLists: number;
  /** The M3U list begins after so long, and others are refused until then. */
  listDelayMs: number;
  /** Channels begin with their last 8 seconds at once. Others send 4. */
  sendsAhead: boolean;
  /** The French and the English sound track of a channel do not say which is which. */
  hidesLanguages: boolean;
  /** The parts of HLS channels are called by their number alone, without ".ts". */
  hidesEndings: boolean;
  /** The API and the portal refuse the lists and details of films. Channels play. */
  refusesFilms: boolean;
  /** The same for series. */
  refusesSeries: boolean;
  /** Streams play only for whoever sends the "Referer" that stands behind their addresses in the M3U list. */
  wantsReferer: boolean;
  /** Channels are refused when a part of them is requested, as of a file. */
  refusesRanges: boolean;
  /** Replays are only at "/streaming/timeshift.php". */
  replaysByScript: boolean;
  /** The portal makes whole links only for "ffmpeg http://localhost/ch/NUMBER_". Others lack the number. */
  linksByNumber: boolean;
  /** The portal asks every set-top box for a user name and a password. */
  wantsLogin: boolean;
  /** Every seventh answer of the portal is lost, or comes without any rows. */
  losesAnswers: boolean;
}

export const NO_TROUBLES: Troubles = {
  refusedAgents: [],
  isFrozen: false,
  filmsHoldSeries: false,
  hidesAdultChannels: false,
  guideIsTable: false,
  hasOneLinkPerBox: false,
  hasOneTokenPerBox: false,
  endsOldest: false,
  lacksApi: false,
  hasNoTitles: false,
  hasNoGuide: false,
  namesTmdbIds: false,
  packsList: false,
  msBetweenLists: 0,
  listDelayMs: 0,
  sendsAhead: false,
  hidesLanguages: false,
  hidesEndings: false,
  refusesFilms: false,
  refusesSeries: false,
  wantsReferer: false,
  refusesRanges: false,
  replaysByScript: false,
  linksByNumber: false,
  wantsLogin: false,
  losesAnswers: false,
};

/** Stands behind the addresses of a provider that wants it. */
export const REFERER = 'http://player.example/';

/** Returns the provider's origin, with the host name that the caller used. */
export const originOf = (context: Context) => new URL(context.req.url).origin;

/** Returns an empty text for an empty path, as lists have it in place of a picture. */
export const pictureOf = ({ pictures }: ProviderParts, path: string, width = 'w500') =>
  path && pictures() && `${pictures()}/t/p/${width}${path}`;
