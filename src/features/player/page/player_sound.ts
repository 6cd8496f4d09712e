import type { PlayerScreenState } from './player_screen_state.ts';

const SILENT = 0.001;

export class PlayerSound {
  constructor(private readonly page: PlayerScreenState) {}

  /** 0 to 1. */
  setVolume(volume: number) {
    this.#show(volume, volume <= SILENT);
  }

  toggleMute() {
    const { volume, isMuted } = this.page.view;
    this.#show(volume, !isMuted);
  }

  #show(volume: number, isMuted: boolean) {
    this.page.show({ volume, isMuted });
    this.page.engine.setVolume(isMuted ? 0 : volume * 100);
  }
}
