import type { MediaCredits } from '#sources/catalogue/media_credits.ts';
import type { LiveChannel, StreamVariant } from '#sources/catalogue/records.ts';
import type { CreditPerson, EpisodeItem } from '#sources/catalogue/series_detail.ts';
import type { ReplayRequest } from '../live/replay_request.ts';

/** What a player page is opened with. It never changes; what can change later stands in `PlayerView`. */
export interface PlayerLaunch {
  readonly streamUrl: string;
  /** Of a channel, its name. */
  readonly title: string;
  readonly subtitle?: string | undefined;
  readonly isLive: boolean;
  /** Poster, or the logo of a channel. */
  readonly posterUrl?: string | null | undefined;
  readonly backdropUrl?: string | null | undefined;
  readonly plot?: string | null | undefined;
  readonly rating?: number | null | undefined;
  readonly genres?: readonly string[] | undefined;
  readonly cast?: readonly CreditPerson[] | undefined;
  readonly xray?: MediaCredits | null | undefined;

  readonly liveChannel?: LiveChannel | undefined;
  /** Of the channel's streams, the one that `streamUrl` leads to. */
  readonly liveStreamId?: number | undefined;
  /** `streamUrl` leads to this, and not to what the channel sends now. */
  readonly replay?: ReplayRequest | null | undefined;
  /** In the order in which the viewer zaps through them. */
  readonly zapChannels?: readonly LiveChannel[] | undefined;

  readonly movieId?: number | undefined;
  readonly seriesId?: string | undefined;
  readonly tmdbId?: number | undefined;
  readonly containerExtension?: string | undefined;
  /** All versions of the title; only when there are two at least. */
  readonly versions?: readonly StreamVariant[] | undefined;
  readonly versionLabel?: string | undefined;
  readonly versionStreamId?: number | undefined;
  /** Of the season that plays. */
  readonly seasonEpisodes?: readonly EpisodeItem[] | undefined;
  readonly episodeIndex?: number | undefined;
  readonly seasonNumber?: number | undefined;

  readonly startPositionMs?: number | undefined;
  /** How far the viewer is, every 15 s and once more at the end. */
  readonly onProgress?: ((positionMs: number, durationMs: number) => void) | undefined;
  /** When the viewer asked for it, as `Date.now()` tells. */
  readonly tapTime?: number | undefined;
}
