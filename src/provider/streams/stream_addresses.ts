import type * as Api from '#api/index.ts';
import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import type { ProviderClient, StreamUrls } from '../provider_client.ts';
import { isReplayByScript, otherReplayAddress } from '../xtream/xtream_credentials.ts';
import type { ContainerExtensions } from './container_extensions.ts';

const log = createLog('StreamAddresses');

export interface StreamAddressesOptions {
  /** The client of the active playlist, or null when the device cannot read it. */
  client: () => ProviderClient | null;
  /** Used when the client has no address. */
  backend: StreamUrls;
  /** Some providers list their files under the wrong extension. */
  containers: Pick<ContainerExtensions, 'guess' | 'probe'>;
  /** Stores the format in which the provider sends its channels. */
  keepLiveFormat: (format: Api.LiveFormat) => void;
}

type Ask = (source: StreamUrls) => Promise<string | null> | undefined;

/** Resolves a stream of the active playlist to the address that the player opens, or to null. */
export class StreamAddresses {
  /** Servers whose replays have played only from there. */
  readonly #replayScripts = new Set<string>();

  constructor(private readonly options: StreamAddressesOptions) {}

  /** Fails when the provider, or the backend in its place, does not answer. */
  resolveLiveStreamUrl(streamId: number) {
    return this.#request((source) => source.liveStreamUrl(streamId));
  }

  /**
   * For a channel or a replay that its provider refuses: the same at other addresses, if there are any. Call `keep`
   * once one plays, and all channels or replays are opened so.
   */
  otherLiveFormats(address: string) {
    const replay = otherReplayAddress(address);
    if (replay) return [{ address: replay, keep: () => this.#keepReplays(replay) }];
    const others = this.options.client()?.otherLiveFormats?.(address) ?? [];
    return others.map((other) => ({
      address: other.address,
      keep: () => this.options.keepLiveFormat(other.format),
    }));
  }

  async fetchTimeshiftUrl(streamId: number, durationMinutes: number, start: string) {
    const address = await this.#resolve((source) => source.timeshiftUrl?.(streamId, durationMinutes, start));
    const other = address && otherReplayAddress(address);
    return other && this.#replayScripts.has(new URL(other).origin) ? other : address;
  }

  /** As the provider lists it. See `probable` and `check`. */
  resolveFilmStreamUrl(streamId: number, extension = 'mp4', categoryId: string | null = null, name?: string) {
    return this.#resolve((source) => source.filmStreamUrl(streamId, extension, categoryId, name));
  }

  resolveEpisodeStreamUrl(episodeId: number, extension: string) {
    return this.#resolve((source) => source.episodeStreamUrl(episodeId, extension));
  }

  /** Where a listed film or episode is by what is known. Asks nobody. */
  probable(address: string) {
    const { client, containers } = this.options;
    return client()?.hasExactAddresses ? address : containers.guess(address);
  }

  /** Where it is. Takes a short connection if the provider has never been asked. */
  async check(address: string) {
    const { client, containers } = this.options;
    return client()?.hasExactAddresses ? address : containers.probe(address);
  }

  #keepReplays(address: string) {
    const { origin } = new URL(address);
    if (isReplayByScript(address)) this.#replayScripts.add(origin);
    else this.#replayScripts.delete(origin);
  }

  async #resolve(ask: Ask) {
    try {
      return await this.#request(ask);
    } catch (error) {
      log('backend fallback failed:', toFailure(error).code);
      return null;
    }
  }

  async #request(ask: Ask) {
    const client = this.options.client();
    const own = (client && (await ask(client))) || null;
    // The backend cannot create links for this device.
    if (own || client?.linksExpire) return own;
    return (await ask(this.options.backend)) ?? null;
  }
}
