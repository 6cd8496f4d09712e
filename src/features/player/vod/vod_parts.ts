import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { EpisodePlots } from './episode_plots.ts';
import { EpisodeSwitch } from './episode_switch.ts';
import { FilmSeek } from './film_seek.ts';
import { LateDetails } from './late_details.ts';
import { StutterWatch } from './stutter_watch.ts';
import { UpNext } from './up_next.ts';
import { VersionSwitch } from './version_switch.ts';
import { VodStream } from './vod_stream.ts';

/** The parts for films and series. */
export interface VodParts {
  readonly vodStream: VodStream;
  readonly seek: FilmSeek;
  readonly versions: VersionSwitch;
  readonly episodes: EpisodeSwitch;
  readonly plots: EpisodePlots;
  readonly upNext: UpNext;
  readonly lateDetails: LateDetails;
  readonly stutterWatch: StutterWatch;
}

export const createVodParts = (page: PlayerScreenState) =>
  ({
    vodStream: new VodStream(page),
    seek: new FilmSeek(page),
    versions: new VersionSwitch(page),
    episodes: new EpisodeSwitch(page),
    plots: new EpisodePlots(page),
    upNext: new UpNext(page),
    lateDetails: new LateDetails(page),
    stutterWatch: new StutterWatch(page),
  }) satisfies VodParts;
