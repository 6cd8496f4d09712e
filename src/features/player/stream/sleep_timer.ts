import { ChangeNotifier } from '#core/change_notifier.ts';
import { MINUTE_MS } from '#core/days.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/** A number of minutes, the end of the playing episode, or off. */
export type SleepChoice = number | 'endOfEpisode' | null;

/** Leaves the player when the time is up. Televisions start with the default from the settings. */
export class SleepTimer extends ChangeNotifier implements PlayerPart {
  #choice: SleepChoice = null;
  #minutesLeft = 0;
  #stop = () => {};

  constructor(private readonly page: PlayerScreenState) {
    super();
  }

  get choice() {
    return this.#choice;
  }
  get minutesLeft() {
    return this.#minutesLeft;
  }

  start() {
    const { device, playbackPreferences } = this.page.services;
    const minutes = playbackPreferences.defaultSleepMinutes;
    if (device.isTvDevice && minutes > 0) this.setSleepTimer(minutes);
  }

  setSleepTimer(choice: SleepChoice) {
    const { page } = this;
    this.#stop();
    this.#choice = choice;
    // `UpNext` then leaves the player at the end of the file instead of going on.
    page.show({ stopsAtEnd: choice === 'endOfEpisode' });
    if (typeof choice === 'number') {
      this.#minutesLeft = choice;
      this.#stop = page.every(MINUTE_MS, () => {
        if (--this.#minutesLeft <= 0) this.#expire();
        else this.notifyListeners();
      });
    }
    this.notifyListeners();
  }

  #expire() {
    this.#stop();
    this.page.engine.pause();
    this.page.finish();
  }
}
