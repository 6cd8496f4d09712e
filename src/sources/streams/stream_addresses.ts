import { createLog } from '#core/log.ts';
import type { XtreamClient } from '../xtream/xtream_client.ts';
import { catchUpAddress, liveAddress } from '../xtream/xtream_credentials.ts';
import type { StreamHeaderMap } from './stream_headers.ts';

const log = createLog('LiveTvProvider');

export interface PortalStreamLink {
  readonly address: string;
  readonly headers: StreamHeaderMap;
}
/** The part of the portal client that is needed here. */
export interface PortalStreams {
  readonly hasCredentials: boolean;
  portalLinkForStream(streamId: number): Promise<PortalStreamLink | null>;
  portalMovieLink(streamId: number, categoryId: string | null): Promise<PortalStreamLink | null>;
  portalEpisodeLink(episodeId: number): Promise<PortalStreamLink | null>;
}
/** The part of the M3U catalogue that is needed here. */
export interface M3uStreams {
  readonly hasSource: boolean;
  deviceM3uLiveUrl(streamId: number): Promise<string | null>;
  /** Films and episodes alike. */
  deviceM3uStreamUrl(streamId: number): Promise<string | null>;
}
/** Playlists that the device does not know itself are played through the backend. Null when it has no address. */
export interface BackendStreams {
  liveStreamUrl(streamId: number): Promise<string | null>;
  timeshiftUrl(streamId: number, durationMinutes: number, start: string): Promise<string | null>;
  movieStreamUrl(streamId: number, extension: string): Promise<string | null>;
  episodeStreamUrl(episodeId: number, extension: string): Promise<string | null>;
}

export interface StreamAddressesOptions {
  xtream: Pick<XtreamClient, 'credentials' | 'xtreamMovieUrl' | 'xtreamSeriesUrl'>;
  portal: PortalStreams;
  m3u: M3uStreams;
  backend: BackendStreams;
  /** Returns the address that works when a provider lists a file under the wrong extension. */
  containerProbe: (address: string) => Promise<string>;
}

/** Resolves a stream of the active playlist to the address that the player opens, or to null. */
export class StreamAddresses {
  constructor(private readonly sources: StreamAddressesOptions) {}

  async resolveLiveStreamUrl(streamId: number) {
    const { portal, m3u, backend } = this.sources;
    if (portal.hasCredentials) return (await portal.portalLinkForStream(streamId))?.address ?? null;
    const own = (m3u.hasSource && (await m3u.deviceM3uLiveUrl(streamId))) || this.xtreamLiveUrl(streamId);
    if (own) return own;
    log(`Xtream not ready for streamId=${streamId} — backend fallback`);
    return backend.liveStreamUrl(streamId).catch((error) => {
      log('backend fallback failed:', error);
      return null;
    });
  }

  xtreamLiveUrl(streamId: number) {
    const { credentials } = this.sources.xtream;
    return credentials && liveAddress(credentials, streamId);
  }

  /** Catch-up from `start`, which is in the provider's own time: "2026-05-01:20-00". */
  async fetchTimeshiftUrl(streamId: number, durationMinutes: number, start: string) {
    const { xtream, backend } = this.sources;
    return xtream.credentials
      ? catchUpAddress(xtream.credentials, streamId, durationMinutes, start)
      : backend.timeshiftUrl(streamId, durationMinutes, start).catch(() => null);
  }

  /** `categoryId` helps to find the film on a portal. */
  async resolveMovieStreamUrl(streamId: number, extension = 'mp4', categoryId: string | null = null) {
    const { portal, xtream, backend } = this.sources;
    if (portal.hasCredentials) return (await portal.portalMovieLink(streamId, categoryId))?.address ?? null;
    return this.#resolveVideo(streamId, xtream.xtreamMovieUrl(streamId, extension), () =>
      backend.movieStreamUrl(streamId, extension),
    );
  }

  async resolveEpisodeStreamUrl(episodeId: number, extension: string) {
    const { portal, xtream, backend } = this.sources;
    if (portal.hasCredentials) return (await portal.portalEpisodeLink(episodeId))?.address ?? null;
    return this.#resolveVideo(episodeId, xtream.xtreamSeriesUrl(episodeId, extension), () =>
      backend.episodeStreamUrl(episodeId, extension),
    );
  }

  async #resolveVideo(id: number, xtreamUrl: string | null, askBackend: () => Promise<string | null>) {
    const { m3u, containerProbe } = this.sources;
    const backendUrl = () => askBackend().catch(() => null);
    // An M3U playlist's addresses are exact, so their extension is not probed.
    if (m3u.hasSource) return (await m3u.deviceM3uStreamUrl(id)) ?? backendUrl();
    const address = xtreamUrl ?? (await backendUrl());
    return address && containerProbe(address);
  }
}
