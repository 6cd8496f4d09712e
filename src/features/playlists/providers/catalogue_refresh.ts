import { ChangeNotifier } from '#core/change_notifier.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

const SHOWN_DONE_MS = 4000;

/** All lists of the active playlist anew, when the viewer asks for it. Goes on when the panel is closed. */
export class CatalogueRefresh extends ChangeNotifier {
  #state: 'idle' | 'refreshing' | 'done' = 'idle';
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly reloadLists: () => Promise<void>) {
    super();
  }

  get state() {
    return this.#state;
  }

  /** Never fails. */
  async refreshCatalogueNow() {
    if (this.#state === 'refreshing') return;
    this.#show('refreshing');
    try {
      await this.reloadLists();
      this.#show('done');
      this.#timer = setTimeout(() => this.#show('idle'), SHOWN_DONE_MS);
    } catch (error) {
      ignoreExpectedFailure(error);
      this.#show('idle');
    }
  }

  override dispose() {
    clearTimeout(this.#timer);
    super.dispose();
  }

  #show(state: 'idle' | 'refreshing' | 'done') {
    clearTimeout(this.#timer);
    this.#state = state;
    this.notifyListeners();
  }
}
