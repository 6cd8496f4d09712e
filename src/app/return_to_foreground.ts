import type { SessionStore } from '#core/auth/session_store.ts';
import { isYoungerThan } from '#core/days.ts';
import type { BackendReachability } from '#core/net/backend_reachability.ts';
import { recordEngagementSession } from '#core/services/engagement_session.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { LifecycleState, Platform } from '#platform/platform.ts';
import type { LifeCycles } from './life_cycle.ts';
import type { ColdStartProgress } from './start/cold_start_progress.ts';

export interface ReturnParts {
  platform: Pick<Platform, 'surroundings' | 'preferences'>;
  session: Pick<SessionStore, 'hasSession' | 'hasFreshToken' | 'refreshSession'>;
  coldStartProgress: Pick<ColdStartProgress, 'isActive'>;
  reachability: Pick<BackendReachability, 'backendUnreachable' | 'recheckBackendHealth'>;
  interactions: Pick<InteractionService, 'flushInteractions'>;
  lifeCycles: Pick<LifeCycles, 'refreshOnReturn'>;
}

/** Returns that follow each other this closely refresh only once. */
const BETWEEN_RETURNS_MS = 3000;

/** When the viewer comes back to the application, renews the session and then lets the features refresh. */
export class ReturnToForeground {
  readonly #parts: ReturnParts;
  #stopListening = () => {};
  #isAway = false;
  #lastReturnAt: number | null = null;

  constructor(parts: ReturnParts) {
    this.#parts = parts;
  }

  get isAway() {
    return this.#isAway;
  }

  start() {
    this.#stopListening = this.#parts.platform.surroundings.onLifecycle((state) => this.#onLifecycle(state));
  }

  dispose() {
    this.#stopListening();
  }

  #onLifecycle(state: LifecycleState) {
    if (state === 'paused') {
      this.#isAway = true;
      void this.#parts.interactions.flushInteractions();
    } else if (state !== 'detached' && this.#isAway) {
      this.#isAway = false;
      recordEngagementSession(this.#parts.platform.preferences);
      void this.#return().catch(ignoreExpectedFailure);
    }
  }

  async #return() {
    const { session, coldStartProgress, reachability } = this.#parts;
    const now = Date.now();
    if (this.#lastReturnAt !== null && isYoungerThan(BETWEEN_RETURNS_MS, this.#lastReturnAt, now)) return;
    this.#lastReturnAt = now;
    if (reachability.backendUnreachable)
      void reachability.recheckBackendHealth().catch(ignoreExpectedFailure);
    // A start loads everything anyway.
    if (!session.hasSession() || coldStartProgress.isActive) return;
    await session.refreshSession('viewer');
    // Without a valid token every request would be refused.
    if (!session.hasFreshToken()) return;
    await this.#parts.lifeCycles.refreshOnReturn();
  }
}
