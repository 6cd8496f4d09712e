/*
 * Fetches catalogue lists and categories from the backend and turns them into the shapes that the
 * stores hold. Items go as raw bytes to the provider work, which decodes them and passes them
 * through `reuseItem`, while categories are read here from the response envelope. An unusable
 * status or body ends as a Failure, whose kind `refusal` picks from the status.
 */
import type { BackendClient, MembersAt } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readEnvelope } from '#core/net/response_envelope.ts';
import type { WholeAnswer } from '#core/net/whole_answer.ts';
import { objectsOf, rowOf } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { Failure } from '#platform/contract.ts';
import { mergedCategories } from '#provider/catalogue/merged_categories.ts';
import type { CatalogueItems } from '#provider/catalogue/records.ts';
import type { ProviderWork } from '#provider/provider_work.ts';
import type { CatalogueSource, ItemsRequest } from '../catalogue_source.ts';

const LISTS = {
  movie: { path: pathTo('/player/vod/movies', { grouped: '1' }), timeoutMs: 30_000 },
  series: { path: pathTo('/player/series', { grouped: '1' }), timeoutMs: 30_000 },
  channel: { path: pathTo('/player/live/channels', { grouped: '1' }), timeoutMs: 15_000 },
} satisfies Record<CatalogueKind, object>;
const CATEGORY_PATHS = {
  movie: pathTo('/player/vod/categories', {}),
  series: pathTo('/player/series/categories', {}),
  channel: pathTo('/player/live/categories', { grouped: '1' }),
} satisfies Record<CatalogueKind, string>;
const CATEGORIES_MS = 15_000;

/**
 * The backend reads the playlist for devices that cannot. It never returns null: it
 * returns the list or rejects.
 */
export class BackendSource implements CatalogueSource {
  constructor(
    private readonly http: Pick<BackendClient, 'get'>,
    private readonly work: Pick<ProviderWork, 'list'>,
    private readonly limit: number | null,
  ) {}

  async fetchItems<Kind extends CatalogueKind>(
    kind: Kind,
    { reuseItem }: ItemsRequest<CatalogueItems[Kind]>,
  ) {
    const { path, timeoutMs } = LISTS[kind];
    const answer = await this.http.get(path, { timeoutMs, isAboutPlaylist: true });
    // Told apart from the other statuses, because `refusal` would make a missing playlist
    // 'unavailable' instead of 'denied'.
    if (answer.status === 404) throw new Failure('denied', 'no playlist');
    if (answer.status !== 200) throw refusal(answer);
    // The limit applies to films and series: if it is 5000, they are decoded with 5000, but
    // channels with null.
    const limit = kind === 'channel' ? null : this.limit;
    const request = { kind, bytes: answer.bytes, limit };
    const list = await this.work.list('decodeBackendList', request, undefined, (items) =>
      items.map(reuseItem),
    );
    // A status of 200 whose body cannot be used ends here, as 'unavailable' with the text "status
    // 200".
    if (!list.answer) throw refusal(answer);
    return { items: list.items as CatalogueItems[Kind][], stagedFile: null };
  }

  async fetchCategories(kind: CatalogueKind) {
    const options = { timeoutMs: CATEGORIES_MS, isAboutPlaylist: true };
    const answer = await this.http.get(CATEGORY_PATHS[kind], options);
    const { success, data } = readEnvelope(answer);
    const { categories }: MembersAt<'/player/live/categories'> = rowOf(data);
    // All three must hold, so that a 200 without `success` rejects instead of passing for an empty
    // list of categories.
    if (answer.status !== 200 || success !== true || !Array.isArray(categories)) throw refusal(answer);
    return mergedCategories(objectsOf(categories));
  }
}

/**
 * 401 and 403 become 'denied'. Others, such as 500, become 'unavailable'.
 */
const refusal = ({ status }: WholeAnswer) =>
  status === 401 || status === 403
    ? new Failure('denied', 'not signed in')
    : new Failure('unavailable', `status ${status}`);
