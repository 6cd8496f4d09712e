import { isObject } from '#core/read_values.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

/**
 * Obeys a host that shows the picture elsewhere, through AirPlay or the system's picture-in-picture. The Linux host has
 * neither and never calls.
 */
export class AirPlayBridge implements PlayerPart {
  constructor(private readonly page: PlayerScreenState) {}

  /** The handler stays until the next page replaces it, because picture-in-picture can outlive this page. */
  start() {
    const { engine, services } = this.page;
    const { pictureInPicture } = services;
    services.platform.channel('com.korvello.airplay_bridge').handle((method, argument) => {
      const { active, playing, muted } = isObject(argument) ? argument : {};
      if (method === 'onPipStatusChanged') pictureInPicture.setActiveInHost(active === true);
      else if (method === 'onSetMainPlayerMuted') engine.setVolume(muted === true ? 0 : 100);
      else if (method === 'onPipSetPlaying' && pictureInPicture.isActive) {
        if (playing === true) engine.play();
        else engine.pause();
      }
    });
  }
}
