import { ChangeNotifier } from '#core/change_notifier.ts';
import { Latest, type PendingRequest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';

export type LoaderWork = (run: PendingRequest) => Promise<unknown>;

const ENTRANCE_MS = 800;
/** Long enough to read a step's title. */
const STEP_MS = 600;
/** What takes longer goes on behind the next screen. */
const LONGEST_STEP_MS = 15_000;

/**
 * Runs the steps that end the set-up. A step lasts as long as its work, up to a limit; one
 * that fails counts as done.
 */
export class SetupLoader extends ChangeNotifier {
  #currentStep = 0;
  readonly #runs = new Latest();

  constructor(
    private readonly steps: readonly LoaderWork[],
    private readonly isTvDevice: boolean,
  ) {
    super();
  }

  /** The steps before this index are done. */
  get currentStep() {
    return this.#currentStep;
  }

  get isDone() {
    return this.#currentStep === this.steps.length;
  }

  async runLoaderSteps() {
    let run = this.#runs.next();
    await pause(this.isTvDevice ? 0 : ENTRANCE_MS);
    for (const [index, work] of this.steps.entries()) {
      if (!run.isCurrent) return;
      // Ends what the step before still waits for.
      run = this.#runs.next();
      const worked = waitAtMost(LONGEST_STEP_MS, work(run).catch(ignoreExpectedFailure), undefined);
      if (this.isTvDevice) await Promise.all([worked, pause(STEP_MS)]);
      else await worked.then(() => pause(STEP_MS));
      if (!run.isCurrent) return;
      this.#currentStep = index + 1;
      this.notifyListeners();
    }
  }

  stop() {
    this.#runs.cancel();
  }
}
