import { ChangeNotifier } from '#core/change_notifier.ts';
import { MINUTE_MS } from '#core/days.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import type { PlaylistService } from '../services/playlist_service.ts';
import type { PlaylistStore } from './playlist_store.ts';

const log = createLog('PlaylistSetupLoader');
export const SETUP_STEPS = ['validation', 'monitoring', 'finalize'] as const;

const VALIDATION = { polls: 30, pauseMs: 10_000 };
const COUNTS = { reads: 12, pauseMs: 5000 };
/** The first step is shown this long so that the viewer can read it. */
const FIRST_STEP_MS = 800;
const STEP_MS = 600;
const FINALIZE_MS = 400;
/** How long the end is shown before the page closes by itself. */
export const SHOWN_READY_MS = 3000;
const SKIP_OFFER_MS = 30_000;
const LONGEST_MS = 5 * MINUTE_MS;

export interface PlaylistSetupOptions {
  service: Pick<PlaylistService, 'getValidationStatus'>;
  playlists: Pick<PlaylistStore, 'loadPlaylists'>;
  /** Returns how many titles the backend has counted so far, and warms caches along the way. */
  countTitles: (playlistId: string) => Promise<number>;
}
export interface PlaylistSetupState {
  /** Index of the step under way; those before it are done. */
  readonly currentStep: number;
  readonly isReady: boolean;
  readonly offersSkip: boolean;
  /** The page has nothing more to show. */
  readonly isFinished: boolean;
}

/** Tracks the steps until the backend has analysed a new playlist. */
export class PlaylistSetup extends ChangeNotifier {
  #state: PlaylistSetupState = { currentStep: 0, isReady: false, offersSkip: false, isFinished: false };
  readonly #runs = new Latest();
  readonly #timers: ReturnType<typeof setTimeout>[];

  constructor(
    private readonly options: PlaylistSetupOptions,
    private readonly playlistId: string,
  ) {
    super();
    this.#timers = [
      setTimeout(() => this.#state.isReady || this.#show({ offersSkip: true }), SKIP_OFFER_MS),
      setTimeout(() => this.finish(), LONGEST_MS),
    ];
    void this.#run(this.#runs.next());
  }

  get state() {
    return this.#state;
  }

  /** Also used to skip the remaining steps. */
  finish() {
    this.#end();
    if (!this.#state.isFinished) this.#show({ isReady: true, isFinished: true });
  }

  override dispose() {
    this.#end();
    super.dispose();
  }

  #end() {
    this.#runs.cancel();
    for (const timer of this.#timers) clearTimeout(timer);
  }

  async #run(run: PendingRequest) {
    const steps = [
      () => this.#waitForValidation(run),
      () => waitForTitles(() => this.options.countTitles(this.playlistId), run),
      () => pause(FINALIZE_MS),
    ];
    await pause(FIRST_STEP_MS);
    for (const [step, work] of steps.entries()) {
      if (!run.isCurrent) return;
      await work();
      if (run.isCurrent) await pause(STEP_MS);
      if (run.isCurrent) this.#show({ currentStep: step + 1, isReady: step === steps.length - 1 });
    }
    if (run.isCurrent) await pause(SHOWN_READY_MS);
    if (run.isCurrent) this.finish();
  }

  async #waitForValidation(run: PendingRequest) {
    const { service, playlists } = this.options;
    await waitForValidation(service, this.playlistId, run);
    if (run.isCurrent) await playlists.loadPlaylists({ force: true });
  }

  #show(changes: Partial<PlaylistSetupState>) {
    this.#state = { ...this.#state, ...changes };
    this.notifyListeners();
  }
}

/** Polls until the backend has validated the playlist, for five minutes at most. */
export async function waitForValidation(
  service: PlaylistSetupOptions['service'],
  playlistId: string,
  run: PendingRequest,
) {
  for (let poll = 0; poll <= VALIDATION.polls; poll++) {
    if (poll > 0) await pause(VALIDATION.pauseMs);
    if (!run.isCurrent) return;
    const result = await service.getValidationStatus(playlistId);
    if (result.success && result.data.isComplete) return;
  }
}

/** Polls until the backend has counted some titles, for a minute at most. */
export async function waitForTitles(countTitles: () => Promise<number>, run: PendingRequest) {
  for (let read = 0; read < COUNTS.reads; read++) {
    if (read > 0) await pause(COUNTS.pauseMs);
    if (!run.isCurrent) return;
    const count = await countTitles().catch(toFailure);
    if (typeof count === 'number' && count > 0) return;
  }
  log('nothing known of its titles yet');
}
