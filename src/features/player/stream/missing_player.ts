import type { PlayerScreenState } from '../page/player_screen_state.ts';

const CHECK_MS = 3000;

/** Says when this machine lacks a usable libmpv, and plays as soon as it is there. */
export class MissingPlayer {
  constructor(private readonly page: PlayerScreenState) {}

  show(message: 'errors.noPlayer' | 'errors.oldPlayer', installCommand: string | null) {
    const { page } = this;
    page.parts.videoReadiness.stopWaiting();
    page.show({
      isLoading: false,
      isReconnecting: false,
      errorMessage: page.services.texts.t(message),
      errorCommand: installCommand,
    });
    this.#checkLater();
  }

  #checkLater() {
    const { page } = this;
    const { opening } = page;
    const tryAgain = () => opening.isCurrent && page.retry();
    // Each attempt loads libmpv anew, in a process of its own.
    const check = () => page.services.platform.preparePlayers().then(tryAgain, () => this.#checkLater());
    page.after(CHECK_MS, () => opening.isCurrent && void check());
  }
}
