import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { PlayerPart } from './player_part.ts';
import type { PlayerScreenState } from './player_screen_state.ts';

const PERCENT = 'player_volume_percent';

/** The volume, which the device keeps for the next film or channel. */
export class PlayerSound implements PlayerPart {
  constructor(private readonly page: PlayerScreenState) {}

  start() {
    const { device, platform } = this.page.services;
    // Nothing on a television changes the volume, so nothing could raise it again.
    const percent = device.isTvDevice ? undefined : platform.preferences.getInteger(PERCENT);
    if (percent === undefined || percent < 1 || percent >= 100) return;
    this.page.show({ volume: percent / 100 });
    this.page.engine.setVolume(percent);
  }

  /** 0 to 1. Call `keepVolume` when the gesture has ended. */
  setVolume(volume: number) {
    this.page.show({ volume });
    this.page.engine.setVolume(volume * 100);
  }

  /** Silence is not kept: nothing on the next film's screen would explain it. */
  keepVolume() {
    const { view, services } = this.page;
    const percent = Math.round(view.volume * 100);
    if (services.device.isTvDevice || percent < 1) return;
    void services.platform.preferences.set(PERCENT, percent).catch(ignoreExpectedFailure);
  }

  windowCloses() {
    this.keepVolume();
  }
}
