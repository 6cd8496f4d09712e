import type { MediaCredits } from '#provider/catalogue/media_credits.ts';
import type { FilmVersion, LiveChannel } from '#provider/catalogue/records.ts';
import type { CreditPerson, EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { shownTitle } from '#text/title_names.ts';
import { parseTitleYear } from '#text/title_years.ts';
import type { ReplayRequest } from '../live/replay_request.ts';
import type { EpisodeCursor } from '../vod/episode_cursor.ts';
import type { SkipSegment } from '../vod/intro_segments_service.ts';
import type { ChannelLaunch, PlayerLaunch, Season, VodLaunch } from './player_launch.ts';

export type StallCause =
  | 'deadStream'
  | 'forbidden'
  | 'inUse'
  | 'notFound'
  | 'providerBusy'
  | 'serverError'
  | 'unreachable'
  | 'webPage';
export type AspectMode = 'fit' | 'cover';

/** Everything that the page shows apart from the engine's state. It is replaced, never mutated. */
export interface PlayerView {
  readonly title: string;
  readonly subtitle: string | null;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  /** The plot of the film or of the playing episode. */
  readonly plot: string | null;
  readonly year: number | null;
  readonly rating: number | null;
  readonly genres: readonly string[];
  readonly cast: readonly CreditPerson[];
  readonly xrayData: MediaCredits | null;

  /**
   * The playing episode. Like both cursors, it is null for films and while the
   * season's list is still loading.
   */
  readonly episode: EpisodeItem | null;
  readonly seasonCursor: EpisodeCursor | null;
  /** Runs over all seasons once they are known, and over the playing season until then. */
  readonly episodeCursor: EpisodeCursor | null;
  /** What the provider calls the series' specials, once that is known. */
  readonly specialsName: string | null;
  /** The versions on offer, backups included. Empty while those of an episode are loading. */
  readonly versions: readonly FilmVersion[];
  /** The version that plays or is being opened. */
  readonly versionStreamId: number | null;
  readonly versionLabel: string | null;

  /** The channel that plays or is being opened. */
  readonly channel: LiveChannel | null;
  /** The channels that the viewer zaps through, in order. */
  readonly zapChannels: readonly LiveChannel[];
  /** The channel's playing stream, which determines its quality. Null until it is chosen. */
  readonly liveStreamId: number | null;
  /** Set while a past programme plays instead of the live broadcast. */
  readonly replay: ReplayRequest | null;

  /** A channel, episode or version is being opened in place of another. */
  readonly isLoading: boolean;
  /** The message shown after playback failed. */
  readonly errorMessage: string | null;
  /** The command that helps against it. Every other message clears it. */
  readonly errorCommand: string | null;
  /** The stream has shown its first frame. */
  readonly isVideoReady: boolean;
  /** A stalled channel is being reopened. */
  readonly isReconnecting: boolean;
  /** Reopening did not help, although the provider answers. */
  readonly hasStalled: boolean;
  /** A paused channel has resumed behind the live edge. */
  readonly isBehindLive: boolean;

  /** Covers the start of a film; see `StreamIntro`. */
  readonly intro: IntroView | null;
  /** On a television, the picture's rectangle is stable and its cover is gone. */
  readonly isVideoVisible: boolean;
  /** Another page lies above the player, which rests; see `OtherPages`. */
  readonly isCovered: boolean;
  /** The picture plays on in a small window of its own. */
  readonly isInPictureInPicture: boolean;
  readonly aspectMode: AspectMode;
  readonly zoom: ZoomView;
  /** 0 to 1. */
  readonly volume: number;
  /** The height in pixels that the controls cover at the bottom. Subtitles stay above it. */
  readonly coveredBelow: number;
  /** Positive values play later than the picture. */
  readonly delaysMs: { readonly audio: number; readonly subtitle: number };

  /** The intro, recap and outro of the playing episode, as far as they are known. */
  readonly segments: readonly SkipSegment[];
  /** The segment that the skip button offers to skip now. */
  readonly skipSegment: SkipSegment | null;
  readonly isUpNextShown: boolean;
  /** Set when a season has ended and the panel offers this one. */
  readonly nextSeason: Season | null;
  /** The sleep timer closes the player at the end of this stream, so no next episode is offered. */
  readonly stopsAtEnd: boolean;
  /** X-Ray covers the picture in the touch layout. The skip button and the up-next card wait for it. */
  readonly isXRayOpen: boolean;
  /** The television's controls are visible. The skip button and the up-next card make way for them. */
  readonly areTvControlsShown: boolean;
  /** A panel of the television's controls is open and receives the keys. */
  readonly isSidePanelOpen: boolean;
}

export interface IntroView {
  /** Opening is taking a while, so a back button and a progress bar are shown. */
  readonly hasStatus: boolean;
  readonly isSlow: boolean;
  /** The length of the fade-out once it has begun; null before. */
  readonly exitMs: number | null;
}

export interface ZoomView {
  /** 1 to 3. */
  readonly scale: number;
  /** The offset of the picture's centre, in pixels. */
  readonly x: number;
  readonly y: number;
  /** Fingers are on the picture. */
  readonly isHeld: boolean;
  /** Shown briefly. Without a label it shows the scale. */
  readonly hint: { readonly label: string | null } | null;
}

export const firstView = (launch: PlayerLaunch): PlayerView => ({
  title: launch.title,
  subtitle: null,
  posterUrl: launch.posterUrl ?? null,
  backdropUrl: null,
  plot: null,
  year: null,
  rating: null,
  genres: [],
  cast: [],
  xrayData: null,
  episode: null,
  seasonCursor: null,
  episodeCursor: null,
  specialsName: null,
  versions: [],
  versionStreamId: null,
  versionLabel: null,
  channel: null,
  zapChannels: [],
  liveStreamId: null,
  replay: null,
  isLoading: false,
  errorMessage: null,
  errorCommand: null,
  isVideoReady: false,
  isReconnecting: false,
  hasStalled: false,
  isBehindLive: false,
  intro: null,
  isVideoVisible: false,
  isCovered: false,
  isInPictureInPicture: false,
  aspectMode: 'fit',
  zoom: { scale: 1, x: 0, y: 0, isHeld: false, hint: null },
  volume: 1,
  coveredBelow: 0,
  delaysMs: { audio: 0, subtitle: 0 },
  isUpNextShown: false,
  segments: [],
  skipSegment: null,
  nextSeason: null,
  stopsAtEnd: false,
  isXRayOpen: false,
  areTvControlsShown: false,
  isSidePanelOpen: false,
  ...(launch.kind === 'channel' ? channelView(launch) : titleView(launch)),
});

const channelView = ({ liveChannel, zapChannels, liveStreamId, replay }: ChannelLaunch) => ({
  channel: liveChannel ?? null,
  zapChannels: zapChannels ?? [],
  liveStreamId: liveStreamId ?? null,
  replay: replay ?? null,
});

const titleView = (launch: VodLaunch) => ({
  title: shownTitle(launch.title),
  subtitle: launch.subtitle ?? null,
  backdropUrl: launch.backdropUrl ?? null,
  plot: launch.plot?.trim() || null,
  year: launch.year ?? parseTitleYear(launch.title),
  rating: launch.rating ?? null,
  genres: launch.genres ?? [],
  cast: launch.cast ?? [],
  xrayData: launch.xrayData ?? null,
});
