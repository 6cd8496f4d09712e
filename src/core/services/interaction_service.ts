import { createLog } from '../log.ts';
import type { BackendClient } from '../net/backend_client.ts';

export type InteractionType =
  | 'DETAIL_VIEW'
  | 'STREAM_LAUNCH'
  | 'FAVORITE_ADD'
  | 'FAVORITE_REMOVE'
  | 'SEARCH_CLICK'
  | 'SHARE'
  | 'NOTIFICATION_OPEN'
  | 'MOOD_PICK'
  | 'MOOD_PICK_CLICK'
  | 'SCREEN_VIEW'
  | 'HERO_CLICK'
  | 'RECO_CLICK'
  | 'TRENDING_CLICK'
  | 'BECAUSE_WATCHED_CLICK';

export interface InteractionEvent {
  /** 0 when it concerns no title. */
  tmdbId: number;
  interactionType: InteractionType;
  mediaType: 'MOVIE' | 'SERIES';
  metadata?: Record<string, unknown>;
}

const LARGEST_BATCH = 20;
const LONGEST_WAIT_MS = 120_000;
const SEND_MS = 10_000;
const log = createLog('InteractionService');

type Client = Pick<BackendClient, 'post' | 'currentProfileId'> & {
  forProfile(profileId: string): Pick<BackendClient, 'post'>;
};

/**
 * Records what viewers do with titles, for their recommendations. Events are sent in batches, and a
 * lost batch is not retried.
 */
export class InteractionService {
  readonly #http: Client;
  readonly #isSignedIn: () => boolean;
  readonly #seenScreens = new Set<string>();
  #queue: InteractionEvent[] = [];
  /** The profile whose events wait. */
  #owner: string | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(http: Client, isSignedIn: () => boolean) {
    this.#http = http;
    this.#isSignedIn = isSignedIn;
  }

  trackInteraction(event: InteractionEvent) {
    const { currentProfileId } = this.#http;
    if (currentProfileId !== this.#owner) void this.flushInteractions();
    this.#owner = currentProfileId;
    this.#queue.push(event);
    if (this.#queue.length >= LARGEST_BATCH) void this.flushInteractions();
    else this.#timer ??= setTimeout(() => void this.flushInteractions(), LONGEST_WAIT_MS);
  }

  /** Each screen is reported once per run. */
  trackScreenView(screen: string) {
    if (this.#seenScreens.has(screen)) return;
    this.#seenScreens.add(screen);
    const metadata = { screen };
    this.trackInteraction({ tmdbId: 0, interactionType: 'SCREEN_VIEW', mediaType: 'MOVIE', metadata });
  }

  /** Also called when the application goes to the background. Never fails. */
  async flushInteractions() {
    const events = this.#queue;
    const http = this.#owner === null ? this.#http : this.#http.forProfile(this.#owner);
    this.forget();
    if (events.length === 0 || !this.#isSignedIn()) return;
    try {
      await http.post('/interactions/batch', { events }, { timeoutMs: SEND_MS });
    } catch (error) {
      log('flush failed (non-blocking):', error);
    }
  }

  /** Drops unsent events, because they belong to the user who signed out. */
  forget() {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#queue = [];
  }

  dispose() {
    this.forget();
  }
}
