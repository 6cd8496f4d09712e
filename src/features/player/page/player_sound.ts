import type { PlayerScreenState } from './player_screen_state.ts';

const SILENT = 0.001;

export class PlayerSound {
  constructor(private readonly page: PlayerScreenState) {}

  /** 0 to 1. */
  setVolume(volume: number) {
    const isMuted = volume <= SILENT;
    this.page.show({ volume, isMuted });
    this.page.engine.setVolume(isMuted ? 0 : volume * 100);
  }
}
