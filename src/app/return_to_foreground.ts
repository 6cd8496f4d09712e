import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { BackendReachability } from '#core/net/backend_reachability.ts';
import { recordEngagementSession } from '#core/services/engagement_session.ts';
import { toFailure } from '#core/services/failure.ts';
import type { InteractionService } from '#core/services/interaction_service.ts';
import type { LifecycleState, Platform } from '#platform/platform.ts';
import type { ColdStartProgress } from './start/cold_start_progress.ts';

export interface ReturnParts {
  platform: Pick<Platform, 'surroundings' | 'preferences'>;
  session: Pick<SupabaseService, 'hasSession' | 'hasFreshToken' | 'refreshSession'>;
  coldStartProgress: Pick<ColdStartProgress, 'isActive'>;
  reachability: Pick<BackendReachability, 'backendUnreachable' | 'recheckBackendHealth'>;
  interactions: Pick<InteractionService, 'flushInteractions'>;
}

/** Who looks away and back again for a moment wants nothing new. */
const BETWEEN_RETURNS_MS = 3000;

/**
 * Brings the application up to date when the viewer comes back to it: first the session, with which all else is asked
 * for, then whatever was added with `onReturn`. Each decides by itself whether it has grown old.
 */
export class ReturnToForeground {
  readonly #parts: ReturnParts;
  readonly #refreshes: (() => unknown)[] = [];
  #stopListening = () => {};
  #isAway = false;
  #lastReturnAt: number | null = null;

  constructor(parts: ReturnParts) {
    this.#parts = parts;
  }

  onReturn(refresh: () => unknown) {
    this.#refreshes.push(refresh);
  }

  start() {
    this.#stopListening = this.#parts.platform.surroundings.onLifecycle((state) => this.#hear(state));
  }

  dispose() {
    this.#stopListening();
  }

  #hear(state: LifecycleState) {
    if (state === 'paused') {
      this.#isAway = true;
      void this.#parts.interactions.flushInteractions();
    } else if (state !== 'detached' && this.#isAway) {
      this.#isAway = false;
      recordEngagementSession(this.#parts.platform.preferences);
      void this.#return().catch(toFailure);
    }
  }

  async #return() {
    const { session, coldStartProgress, reachability } = this.#parts;
    const now = Date.now();
    if (this.#lastReturnAt !== null && now - this.#lastReturnAt < BETWEEN_RETURNS_MS) return;
    this.#lastReturnAt = now;
    if (reachability.backendUnreachable) void reachability.recheckBackendHealth().catch(toFailure);
    // A start loads everything anyway.
    if (!session.hasSession() || coldStartProgress.isActive) return;
    await session.refreshSession();
    // Refused, or the accounts are away and the old token has run out: nobody would answer.
    if (!session.hasFreshToken()) return;
    for (const refresh of this.#refreshes) void Promise.resolve().then(refresh).catch(toFailure);
  }
}
