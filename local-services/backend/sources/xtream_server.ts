import { categoryLanguage } from '#text/category_names.ts';
import { objectsOf } from '#text/row_values.ts';
import { ProviderClock } from '../../provider/clock.ts';
import { listOf, recordOf, textOf } from '../../unknown.ts';
import { ask, askJson, countInList } from './ask.ts';
import { jsonRows } from './json_rows.ts';
import {
  type ListedTitle,
  type Source,
  type SourceAddress,
  type SourceCounts,
  type SourceState,
  UNREACHABLE,
} from './source.ts';

const CHECK_MS = 12_000;
const LIST_MS = 60_000;
const GUIDE_MS = 10_000;
const QUARTER_HOUR_MS = 900_000;
const REFUSALS: Record<string, Pick<SourceState, 'statusReason' | 'message'>> = {
  expired: { statusReason: 'subscription_expired', message: 'PLAYLIST_EXPIRED' },
  banned: { statusReason: 'account_banned', message: 'PLAYLIST_BANNED' },
  disabled: { statusReason: 'account_disabled', message: 'PLAYLIST_DISABLED' },
};
const LISTS = { live: 'get_live_streams', vod: 'get_vod_streams', series: 'get_series' } as const;
export type CatalogueKind = keyof typeof LISTS;

export class XtreamServer implements Source {
  readonly #base: string;
  readonly #username: string;
  readonly #password: string;
  readonly #signal: AbortSignal | undefined;
  #clock: Promise<(writtenMs: number) => number> | undefined;

  constructor({ url, username = '', password = '' }: Omit<SourceAddress, 'type'>, signal?: AbortSignal) {
    this.#base = url.replace(/\/(player_api|get|xmltv)\.php.*$/i, '').replace(/\/+$/, '');
    this.#username = username;
    this.#password = password;
    this.#signal = signal;
  }

  async check(): Promise<SourceState> {
    const reply = recordOf(await this.#json({}, CHECK_MS));
    const account = recordOf(reply.user_info);
    if (account.auth === undefined) return UNREACHABLE;
    // Many servers answer an expired or banned account with auth 0 too, but name the reason.
    const refusal = REFUSALS[String(account.status).toLowerCase()];
    if (Number(account.auth) !== 1)
      return {
        status: 'OFFLINE',
        statusReason: refusal?.statusReason ?? 'auth_failed',
        message: 'PLAYLIST_LOGIN_REFUSED',
      };
    const seconds = Number(account.exp_date);
    const formats = listOf(account.allowed_output_formats);
    const facts = {
      ...(seconds > 0 && { expirationDate: new Date(seconds * 1000).toISOString() }),
      ...(formats.includes('m3u8') && { liveUrlFormat: 'm3u8' as const }),
      ...(formats.includes('ts') && { liveUrlFormat: 'ts' as const }),
      ...(Number(account.max_connections) > 0 && { maxConnections: Number(account.max_connections) }),
    };
    return refusal ? { status: 'OFFLINE', ...refusal, ...facts } : { status: 'ONLINE', ...facts };
  }

  /** Returns undefined when the server does not say. */
  async activeConnections() {
    const account = recordOf(recordOf(await this.#json({}, CHECK_MS)).user_info);
    const active = Number.parseInt(String(account.active_cons), 10);
    return Number.isNaN(active) ? undefined : active;
  }

  async count() {
    const count = async (name: keyof SourceCounts, kind: CatalogueKind, word: string) => {
      const list = await this.#list(kind);
      const count = list ? await countInList(list, word) : undefined;
      return count === undefined ? {} : { [name]: count };
    };
    const counts = await Promise.all([
      count('channelCount', 'live', '"stream_id"'),
      count('movieCount', 'vod', '"stream_id"'),
      count('seriesCount', 'series', '"series_id"'),
    ]);
    return Object.assign({}, ...counts) as Partial<SourceCounts>;
  }

  /** Returns undefined when the server does not respond. */
  async categories(kind: CatalogueKind) {
    const rows = await this.#rows({ action: `get_${kind}_categories` }, CHECK_MS);
    return rows?.flatMap((row) =>
      row.category_id === undefined
        ? []
        : [{ category_id: String(row.category_id), category_name: String(row.category_name ?? '') }],
    );
  }

  async *titles() {
    for (const kind of ['movie', 'tv'] as const) {
      const list = kind === 'tv' ? 'series' : 'vod';
      const categories = (await this.categories(list)) ?? [];
      const languages = new Map(
        categories.map(({ category_id, category_name }) => [category_id, categoryLanguage(category_name)]),
      );
      for await (const rows of this.streamItems(list))
        yield rows.flatMap((row): ListedTitle[] => {
          const id = kind === 'tv' ? row.series_id : row.stream_id;
          if (id === undefined || id === null || Number(row.is_adult) === 1) return [];
          const tmdbId = Number(row.tmdb_id) || Number(row.tmdb) || undefined;
          return [
            {
              kind,
              name: String(row.name ?? ''),
              streamId: String(id),
              tmdbId,
              added: Number(row.added) || undefined,
              extension: textOf(row.container_extension),
              categoryLanguage: languages.get(String(row.category_id)) ?? undefined,
            },
          ];
        });
    }
  }

  /** Yields a list's rows in batches while it arrives. Throws when it cannot be read whole. */
  async *streamItems(kind: CatalogueKind) {
    const list = await this.#list(kind);
    if (!list) throw new Error('The provider does not answer');
    yield* jsonRows(list);
  }

  items(kind: CatalogueKind) {
    return this.#rows({ action: LISTS[kind] }, LIST_MS);
  }

  async details(action: 'get_vod_info' | 'get_series_info', id: string) {
    const name = action === 'get_vod_info' ? 'vod_id' : 'series_id';
    return recordOf(await this.#json({ action, [name]: id }, CHECK_MS));
  }

  /** Returns undefined when the server does not respond. */
  async guide(streamId: string, whole: boolean) {
    const query = whole
      ? { action: 'get_simple_data_table', stream_id: streamId }
      : { action: 'get_short_epg', stream_id: streamId, limit: '12' };
    const reply = await this.#json(query, GUIDE_MS);
    return reply ? listOf(recordOf(reply).epg_listings).map(recordOf) : undefined;
  }

  /** Converts a time on the server's clock, parsed as if it were UTC, to the real instant. Both are in milliseconds. */
  async instantOf(writtenMs: number) {
    this.#clock ??= this.#json({}, CHECK_MS).then((reply) =>
      readServerClock(recordOf(recordOf(reply).server_info)),
    );
    return (await this.#clock)(writtenMs);
  }

  /** `kind` is "live", "movie" or "series". Past programmes use `timeshift`. */
  streamAddress(kind: string, id: string, extension: string) {
    const parts = [kind, this.#username, this.#password].map(encodeURIComponent).join('/');
    return `${this.#base}/${parts}/${encodeURIComponent(id)}.${encodeURIComponent(extension)}`;
  }

  timeshiftAddress(id: string, start: string, minutes: string) {
    const parts = ['timeshift', this.#username, this.#password, minutes, start, id];
    return `${this.#base}/${parts.map(encodeURIComponent).join('/')}.ts`;
  }

  async #rows(query: Record<string, string>, timeoutMs: number) {
    const reply = await this.#json(query, timeoutMs);
    // Some servers write an empty list as "false".
    if (!reply && reply !== false) return undefined;
    // An expired account gets a description of itself. Any other object is a list whose row numbers have gaps.
    return recordOf(reply).user_info ? [] : objectsOf(Object.values(Object(reply)));
  }

  #list(kind: CatalogueKind) {
    const options = { timeoutMs: LIST_MS, signal: this.#signal };
    return ask(this.#address({ action: LISTS[kind] }), options);
  }

  #json(query: Record<string, string>, timeoutMs: number) {
    return askJson(this.#address(query), { timeoutMs, signal: this.#signal });
  }

  #address(query: Record<string, string>) {
    const all = { username: this.#username, password: this.#password, ...query };
    return `${this.#base}/player_api.php?${new URLSearchParams(all)}`;
  }
}

function readServerClock({ timezone, time_now, timestamp_now }: Record<string, unknown>) {
  const nowMs = Number(timestamp_now) * 1000;
  const aheadMs =
    Math.round((Date.parse(`${textOf(time_now)?.replace(' ', 'T')}Z`) - nowMs) / QUARTER_HOUR_MS) *
    QUARTER_HOUR_MS;
  try {
    const zone = new ProviderClock(String(timezone));
    // Some servers name a zone that their clock does not follow.
    if (Number.isNaN(aheadMs) || zone.offset(nowMs / 1000) * 1000 === aheadMs)
      return (writtenMs: number) => zone.instantOf(writtenMs / 1000) * 1000;
  } catch {
    // An unknown name; the clock alone has to do.
  }
  return (writtenMs: number) => writtenMs - (aheadMs || 0);
}
