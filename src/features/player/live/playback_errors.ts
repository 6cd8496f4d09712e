/*
 * Shows one translated message for whatever error the engine emits. The text is looked up when the
 * error arrives, not when `start` subscribes.
 */
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** Tells the viewer why nothing plays. */
export class PlaybackErrors implements PlayerPart {
  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { engine, services } = this.page;
    this.page.hear(engine.errors, () =>
      this.page.show({ errorMessage: services.texts.t('playerControls.playbackError') }),
    );
  }
}
