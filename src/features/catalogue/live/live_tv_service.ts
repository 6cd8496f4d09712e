import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkGone, checkSuccess, readMembers } from '#core/net/response_envelope.ts';
import { objectsOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { Failure } from '#platform/contract.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { storedName } from '#text/channels/stored_key.ts';
import type { RecentChannel } from './recent_channels.ts';

const FAVOURITES = '/player/live/favorites';
const FAVOURITES_MS = 15_000;
const RECENTS_MS = 5000;

/**
 * Reads and writes a profile's favourite and recent channels on the backend. Rejects when a request fails.
 */
export class LiveTvService {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post' | 'delete'>) {}

  /** Returns the `favouriteKey` of each favourite. A backend that keeps none does not know the address. */
  async getLiveFavourites(profileId: string | null) {
    const answer = await this.http.get(FAVOURITES, optionsFor(profileId));
    if (answer.status === 404) return [];
    const { favorites } = readMembers(answer);
    if (!Array.isArray(favorites)) throw new Failure('format', 'favorites unavailable');
    return objectsOf(favorites).flatMap(
      ({ channelKey }: Api.Unread<Api.FavouriteChannel>) => textOf(channelKey) || [],
    );
  }

  async addLiveFavourite(channel: LiveChannel, profileId: string | null) {
    const { logo: logoUrl, categoryId, epgChannelId } = channel;
    const body = { channelName: storedName(channel), logoUrl, categoryId, epgChannelId };
    checkSuccess(await this.http.post(FAVOURITES, body, optionsFor(profileId)));
  }

  async removeLiveFavourite(key: string, profileId: string | null) {
    const path = pathTo('/player/live/favorites/:key', { key });
    checkGone(await this.http.delete(path, undefined, optionsFor(profileId)));
  }

  /** Returns channels of the active playlist, most recent first. */
  async fetchRecentChannels(most: number): Promise<RecentChannel[]> {
    const path = pathTo('/player/live/recent', { limit: most });
    const { channels } = readMembers(
      await this.http.get(path, { timeoutMs: RECENTS_MS, isAboutPlaylist: true }),
    );
    if (!Array.isArray(channels)) throw new Failure('format', 'recent channels unavailable');
    return objectsOf(channels).flatMap(({ streamId, channelKey }: Api.Unread<Api.RecentChannel>) => {
      const id = wholeNumberOf(streamId);
      return typeof id === 'number' ? [{ id, key: textOf(channelKey) || null }] : [];
    });
  }
}

/** Requests can be queued past a profile switch, so each one names its profile. */
const optionsFor = (profileId: string | null) => ({
  timeoutMs: FAVOURITES_MS,
  ...(profileId !== null && { headers: { 'X-Profile-Id': profileId } }),
});
