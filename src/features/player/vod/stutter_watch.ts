import { showToast } from '#kit/overlays/toasts.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { StutterDetector } from './stutter_detector.ts';

const SAMPLE_MS = 1000;
const TOAST_MS = 10_000;

/** Suggests a lighter version, once per version, when a film stutters in the touch layout. */
export class StutterWatch implements PlayerPart {
  #detector = new StutterDetector();
  readonly #suggestedFor = new Set<number | null>();

  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { launch, services } = this.page;
    const hasVersions = 'versions' in launch && (launch.versions?.length ?? 0) > 1;
    if (hasVersions && !services.device.isTvDevice) this.page.every(SAMPLE_MS, () => this.#sample());
  }

  beforeOpening() {
    this.#detector = new StutterDetector();
  }

  #sample() {
    const { view, engine } = this.page;
    if (view.isLoading || view.errorMessage !== null) this.#detector = new StutterDetector();
    else if (this.#detector.evaluateStutter(engine.state, performance.now())) this.#showStutterSuggestion();
  }

  #showStutterSuggestion() {
    const { page } = this;
    const { services, parts, view, opening } = page;
    const lighter = parts.versions.lighter();
    if (!lighter || this.#suggestedFor.has(view.versionStreamId)) return;
    this.#suggestedFor.add(view.versionStreamId);
    showToast(services, services.texts.t('playerControls.stutterSuggest', { target: lighter.label }), {
      durationMs: TOAST_MS,
      action: {
        label: services.texts.t('playerControls.stutterSwitch', { target: lighter.label }),
        onPress: () => opening.isCurrent && void parts.versions.switchStreamVersion(lighter.version),
      },
    });
  }
}
