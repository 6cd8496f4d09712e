import type { LiveChannel } from '../../../sources/catalogue/records.ts';
import type { PlayerLaunch } from './player_launch.ts';

/** Why a stream stands still. */
export type StallCause =
  'deadStream' | 'forbidden' | 'notFound' | 'providerBusy' | 'serverError' | 'unreachable';
export type AspectMode = 'fit' | 'cover';

/** Everything that the page shows beside the picture and what the engine tells. Replaced whole, never changed. */
export interface PlayerView {
  readonly title: string;
  readonly subtitle: string | null;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  /** The one that plays, or is being opened. */
  readonly channel: LiveChannel | null;

  /** A channel, episode or version is being opened in place of another. */
  readonly isLoading: boolean;
  /** Playback failed, and this is what the viewer reads; null while all is well. */
  readonly errorMessage: string | null;
  /** The first picture of the page is there. */
  readonly isVideoReady: boolean;
  /** A channel that stood still is being opened again. */
  readonly isReconnecting: boolean;
  /** It was opened again in vain; `cause` is null until it is known. */
  readonly stall: { readonly cause: StallCause | null } | null;
  /** A paused channel plays on from where it was. */
  readonly isBehindLive: boolean;

  /** The picture has its final place on a television. */
  readonly isVideoVisible: boolean;
  readonly aspectMode: AspectMode;
  /** 0 to 1. */
  readonly volume: number;
  readonly isMuted: boolean;
}

export const firstView = (launch: PlayerLaunch): PlayerView => ({
  title: launch.title,
  subtitle: launch.subtitle ?? null,
  posterUrl: launch.posterUrl ?? null,
  backdropUrl: launch.backdropUrl ?? null,
  channel: launch.liveChannel ?? null,
  ...{ isLoading: false, errorMessage: null, isVideoReady: false },
  ...{ isReconnecting: false, stall: null, isBehindLive: false },
  ...{ isVideoVisible: false, aspectMode: 'fit', volume: 1, isMuted: false },
});
