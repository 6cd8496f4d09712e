import type { SessionStore } from '#core/auth/session_store.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { toFailure } from '#core/services/failure.ts';

export type OnboardingFlow = 'mobile' | 'tv';

interface OnboardingEvent {
  flow: OnboardingFlow;
  step: string;
  action: string;
  detail?: string;
  durationMs?: number;
  at: string;
}

const BATCH_SIZE = 20;
const QUIET_MS = 1500;
const SEND_MS = 15_000;
const log = createLog('OnboardingTracker');

/**
 * Reports to the backend what viewers do in the set-up wizards. A batch that fails is
 * lost, and nobody waits for it.
 */
export class OnboardingTracker {
  #running: { flow: OnboardingFlow; step: string; startedAt: number } | null = null;
  #queue: OnboardingEvent[] = [];
  #flushTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly http: Pick<BackendClient, 'post'>,
    private readonly session: Pick<SessionStore, 'hasSession'>,
  ) {}

  startOnboardingStep(flow: OnboardingFlow, step: string, detail?: string) {
    this.#running = { flow, step, startedAt: Date.now() };
    this.recordOnboardingAction('view', detail);
  }

  endOnboardingStep(action: 'next' | 'skip' | 'back' | 'done') {
    this.recordOnboardingAction(action);
    if (action === 'done') this.#running = null;
  }

  /** Does nothing outside a wizard. `detail` must be a code, never something that the viewer typed. */
  recordOnboardingAction(action: string, detail?: string | null) {
    if (!this.#running) return;
    const { flow, step, startedAt } = this.#running;
    this.#queue.push({
      flow,
      step,
      action,
      ...(detail && { detail }),
      ...(action !== 'view' && { durationMs: Date.now() - startedAt }),
      at: new Date().toISOString(),
    });
    clearTimeout(this.#flushTimer);
    if (this.#queue.length >= BATCH_SIZE) void this.flushOnboardingEvents();
    else this.#flushTimer = setTimeout(() => void this.flushOnboardingEvents(), QUIET_MS);
  }

  async flushOnboardingEvents() {
    clearTimeout(this.#flushTimer);
    const events = this.#queue.splice(0, BATCH_SIZE);
    if (events.length === 0 || !this.session.hasSession()) return;
    await this.http
      .post('/auth/onboarding-events', { events }, { timeoutMs: SEND_MS })
      .catch((error) => log('events lost:', toFailure(error).code));
    if (this.#queue.length > 0) void this.flushOnboardingEvents();
  }

  /** Drops the unsent events, so that they are not reported for the next user. */
  reset() {
    clearTimeout(this.#flushTimer);
    this.#running = null;
    this.#queue = [];
  }

  dispose() {
    this.reset();
  }
}
