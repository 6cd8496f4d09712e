import type { AuthHttpClient } from '#core/net/auth_http_client.ts';
import { checkSuccess, readData } from '#core/net/response_envelope.ts';
import { Failure } from '#platform/contract.ts';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { isObject, objectsOf, textOf, wholeNumberOf } from '#sources/catalogue/row_facts.ts';

const FAVOURITES = '/player/live/favorites';
const FAVOURITES_MS = 15_000;
const RECENTS_MS = 5000;

/** What the backend keeps of a profile's channels. Fails when it cannot be had. */
export class LiveTvService {
  constructor(
    private readonly http: Pick<AuthHttpClient, 'sendAuthorized' | 'postAuthorized' | 'authorizedDelete'>,
  ) {}

  /** Their favourite keys. */
  async getLiveFavorites(profileId: string | null) {
    const data = readData(await this.http.sendAuthorized(FAVOURITES, optionsFor(profileId)));
    if (!isObject(data) || !Array.isArray(data.favorites))
      throw new Failure('format', 'favorites unavailable');
    return objectsOf(data.favorites).flatMap(({ channelKey }) => textOf(channelKey) || []);
  }

  async addLiveFavorite(channel: LiveChannel, profileId: string | null) {
    const { name, displayName, logo: logoUrl, categoryId, epgChannelId } = channel;
    const body = { channelName: displayName ?? name, logoUrl, categoryId, epgChannelId };
    checkSuccess(await this.http.postAuthorized(FAVOURITES, body, optionsFor(profileId)));
  }

  async removeLiveFavorite(key: string, profileId: string | null) {
    const path = `${FAVOURITES}/${encodeURIComponent(key)}`;
    checkSuccess(await this.http.authorizedDelete(path, undefined, optionsFor(profileId)));
  }

  /** Of the playlist in use, the last one first. */
  async fetchRecentChannels(most: number) {
    const path = `/player/live/recent?limit=${most}`;
    const data = readData(await this.http.sendAuthorized(path, { timeoutMs: RECENTS_MS }));
    const rows = objectsOf(isObject(data) ? data.channels : null);
    return rows.flatMap(({ streamId }) => wholeNumberOf(streamId) ?? []);
  }
}

/** Calls can wait for others; somebody else may be watching by then. */
const optionsFor = (profileId: string | null) => ({
  timeoutMs: FAVOURITES_MS,
  ...(profileId !== null && { headers: { 'X-Profile-Id': profileId } }),
});
