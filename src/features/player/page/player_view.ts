import type { LiveChannel } from '#sources/catalogue/records.ts';
import { versionDisplayTitle } from '#text/title_keys.ts';
import type { ReplayRequest } from '../live/replay_request.ts';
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
  /** Of the film, or of the episode that plays. */
  readonly plot: string | null;
  /** The one that plays, or is being opened. */
  readonly channel: LiveChannel | null;
  /** Of its streams, the one that plays: its quality. Null until it is chosen. */
  readonly liveStreamId: number | null;
  /** Plays in place of what the channel sends now. */
  readonly replay: ReplayRequest | null;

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

  /** Covers the start of a film; see `StreamIntro`. */
  readonly intro: IntroView | null;
  /** The picture has its final place on a television. */
  readonly isVideoVisible: boolean;
  /** The picture plays on in a small window of its own. */
  readonly isInPictureInPicture: boolean;
  readonly aspectMode: AspectMode;
  readonly zoom: ZoomView;
  /** 0 to 1. */
  readonly volume: number;
  readonly isMuted: boolean;
  /** So many pixels at the lower edge are under the controls: subtitles keep clear of them. */
  readonly coveredBelow: number;
  /** How much later than the picture they come. */
  readonly delaysMs: { readonly audio: number; readonly subtitle: number };

  /** The card with the next episode. */
  readonly isUpNextShown: boolean;
  /** Where the button leads that skips an intro or the credits; null while there is none. */
  readonly skipToSeconds: number | null;
  readonly isSeasonCompleted: boolean;
  /** A panel of the television's controls, which then has the keys. */
  readonly isSidePanelOpen: boolean;
}

export interface IntroView {
  /** Opening takes long: there is a way out, and a sign that something happens. */
  readonly hasStatus: boolean;
  readonly isSlow: boolean;
  /** How it goes; null while it stays. */
  readonly exitMs: number | null;
}

export interface ZoomView {
  /** 1 to 3. */
  readonly scale: number;
  /** Of the middle of the picture, in pixels. */
  readonly x: number;
  readonly y: number;
  /** Fingers are on the picture. */
  readonly isHeld: boolean;
  /** Told for a moment: a text, or the scale when there is none. */
  readonly hint: { readonly label: string | null } | null;
}

export const firstView = (launch: PlayerLaunch, hasIntro: boolean): PlayerView => ({
  title: launch.isLive ? launch.title : versionDisplayTitle(launch.title),
  subtitle: launch.subtitle ?? null,
  posterUrl: launch.posterUrl ?? null,
  backdropUrl: launch.backdropUrl ?? null,
  plot: firstPlot(launch),
  channel: launch.liveChannel ?? null,
  liveStreamId: launch.liveStreamId ?? null,
  replay: launch.replay ?? null,
  isLoading: false,
  errorMessage: null,
  isVideoReady: false,
  isReconnecting: false,
  stall: null,
  isBehindLive: false,
  intro: hasIntro ? { hasStatus: false, isSlow: false, exitMs: null } : null,
  isVideoVisible: false,
  isInPictureInPicture: false,
  aspectMode: 'fit',
  zoom: { scale: 1, x: 0, y: 0, isHeld: false, hint: null },
  ...{ volume: 1, isMuted: false, coveredBelow: 0, delaysMs: { audio: 0, subtitle: 0 } },
  isUpNextShown: false,
  skipToSeconds: null,
  isSeasonCompleted: false,
  isSidePanelOpen: false,
});

function firstPlot({ isLive, plot, seasonEpisodes = [], episodeIndex = 0 }: PlayerLaunch) {
  const text = seasonEpisodes.length > 0 ? seasonEpisodes[episodeIndex]?.plot : plot;
  return (!isLive && text?.trim()) || null;
}
