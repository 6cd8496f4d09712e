import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest } from '#core/latest.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import type { Playlist } from '#features/playlists';
import type { OnboardingStateService } from '../services/onboarding_state_service.ts';
import type { OnboardingFlow, OnboardingTracker } from '../services/onboarding_tracker.ts';
import { type CountedStep, LOADER_STEP, WIZARD_STEPS } from '../services/wizard_steps.ts';

export const PAGE_TURN_MS = { mobile: 400, tv: 300 };
const LOAD_MS = 5000;

export interface SetupFlowParts {
  flow: OnboardingFlow;
  stored: Pick<
    OnboardingStateService,
    | 'readPostRegistrationStep'
    | 'savePostRegistrationStep'
    | 'isPlaylistStepSkipped'
    | 'markPlaylistStepSkipped'
  >;
  tracker: Pick<OnboardingTracker, 'startOnboardingStep' | 'endOnboardingStep'>;
  hasPlaylist(): boolean;
  /**
   * The steps between the playlist and the loader that are not passed over. `added` is the
   * playlist of the first step.
   */
  tasteSteps(added: Playlist | null): readonly CountedStep[];
  /** Loads the viewer's profile and playlists, and resolves with whether that worked. Never rejects. */
  loadAccount(): Promise<boolean>;
  onComplete(): void;
}

/**
 * The position in the wizard that follows registration, in both layouts. Every move is stored and reported.
 */
export class SetupFlow extends ChangeNotifier {
  #step: number | null = null;
  #turnedAt = Number.NEGATIVE_INFINITY;
  #isCompleted = false;
  #added: Playlist | null = null;
  readonly #resumes = new Latest();

  constructor(private readonly parts: SetupFlowParts) {
    super();
  }

  /** An index into `WIZARD_STEPS`, or null until it is known where to resume. */
  get step() {
    return this.#step;
  }

  /** The steps without the loader. What a playlist offers is known only once it has been added. */
  get countedSteps(): readonly CountedStep[] {
    const all = ['playlist', 'movies', 'series', 'stars', 'team'] as const;
    return this.#step === 0 ? all : ['playlist', ...this.parts.tasteSteps(this.#added)];
  }

  async resume() {
    const { stored, hasPlaylist, loadAccount } = this.parts;
    const request = this.#resumes.next();
    const isLoaded = await waitAtMost(LOAD_MS, loadAccount(), false);
    if (!request.isCurrent) return;
    const reached = stored.readPostRegistrationStep();
    // Nobody is asked for a first playlist again only because the backend is slow.
    const isPastPlaylist = hasPlaylist() || stored.isPlaylistStepSkipped() || (!isLoaded && reached > 0);
    const step = isPastPlaylist ? Math.max(1, Math.min(reached, this.#lastStored)) : 0;
    this.#enter(this.#nextOffered(step, 1), step > 0 ? 'resume' : undefined);
  }

  stop() {
    this.#resumes.cancel();
  }

  /** The playlist becomes the active one only later. */
  continueWith(added: Playlist | undefined) {
    this.#added = added ?? null;
    this.advanceStep('next');
  }

  advanceStep(action: 'next' | 'skip' = 'next') {
    if (this.#step === null || this.#step === LOADER_STEP || this.#isTurning) return;
    const { stored, hasPlaylist } = this.parts;
    if (this.#step === 0 && action === 'skip' && !hasPlaylist()) void stored.markPlaylistStepSkipped();
    this.#turn(action, this.#nextOffered(this.#step + 1, 1));
  }

  stepBack() {
    if (!this.#step || this.#step === LOADER_STEP || this.#isTurning) return;
    this.#turn('back', this.#nextOffered(this.#step - 1, -1));
  }

  complete() {
    if (this.#isCompleted) return;
    this.#isCompleted = true;
    this.parts.tracker.endOnboardingStep('done');
    this.parts.onComplete();
  }

  /** A second press would otherwise hit the next step's button, which is in the same place. */
  get #isTurning() {
    return performance.now() - this.#turnedAt < PAGE_TURN_MS[this.parts.flow];
  }

  /** A phone that is closed during the loader comes back at the step before it. */
  get #lastStored() {
    return this.parts.flow === 'tv' ? LOADER_STEP : LOADER_STEP - 1;
  }

  #nextOffered(from: number, direction: 1 | -1) {
    const offered: readonly string[] = ['playlist', ...this.parts.tasteSteps(this.#added), 'loader'];
    let step = from;
    while (!offered.includes(WIZARD_STEPS[step]!)) step += direction;
    return step;
  }

  #turn(action: 'next' | 'skip' | 'back', step: number) {
    this.#turnedAt = performance.now();
    this.parts.tracker.endOnboardingStep(action);
    this.#enter(step);
  }

  #enter(step: number, detail?: 'resume') {
    const { flow, stored, tracker } = this.parts;
    void stored.savePostRegistrationStep(Math.min(step, this.#lastStored));
    tracker.startOnboardingStep(flow, WIZARD_STEPS[step]!, detail);
    this.#step = step;
    this.notifyListeners();
  }
}
