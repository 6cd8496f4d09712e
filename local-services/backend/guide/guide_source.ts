import { toFailure } from '#host/requests/request_failures.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { countryOfChannel, countryOfFile } from '#text/channels/country.ts';
import { NoRows } from '#text/provider_answer.ts';
import { nonEmptyText } from '#text/row_values.ts';
import { stableNumber } from '#text/stable_number.ts';
import { reportBug } from '../../report_bug.ts';
import type { Playlist } from '../playlists.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { ShorterList } from '../provider_clients/provider_client.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';
import { type AskedChannel, ListedChannels } from './listed_channels.ts';

/** Where a list names more guides, those that say nothing of a channel's country are not all tried. */
const MOST_GUIDES = 20;
/** So many channels show whether a server tells of single ones. */
const SAMPLED = 6;

export interface Guide {
  readonly address: string;
  /** Names its records. */
  readonly key: string;
  readonly host: string;
  readonly country: string | null;
}
export interface PossibleGuide {
  readonly guide: Guide;
  /** Guides that the channel's own entry names have the lowest one, then come its country's, those without one, and all others. */
  readonly rank: number;
  /** Whether the channel should be in it. */
  readonly isMeant: boolean;
}
/** What a list says of its guides, and of the channels that they may have. */
export class GuideSource {
  readonly #guides = new Map<string, Guide>();
  readonly #byCountry = new Map<string | null, Guide[]>();

  constructor(
    addresses: Iterable<string>,
    readonly channels: ListedChannels,
  ) {
    for (const address of addresses) {
      const key = keyOf(address);
      if (this.#guides.has(key) || !URL.canParse(address)) continue;
      const { host, pathname } = new URL(address);
      const guide = { address, key, host, country: countryOfFile(pathname) };
      this.#guides.set(key, guide);
      const alike = this.#byCountry.get(guide.country);
      if (alike) alike.push(guide);
      else this.#byCountry.set(guide.country, [guide]);
    }
  }

  /** Whether the list names more guides than anybody would read. */
  get isLong() {
    return this.#guides.size > MOST_GUIDES;
  }

  guide(key: string) {
    return this.#guides.get(key);
  }

  /** The guides in which the channel may be, the likeliest first. Undefined if the list lacks the channel. */
  guidesFor(asked: AskedChannel): PossibleGuide[] | undefined {
    if (this.#guides.size === 0) return [];
    const channel = this.channels.find(asked);
    if (!channel) return undefined;
    const country = countryOfChannel(channel.names[0] ?? '', channel.group, channel.guideIds[0]);
    const ranks = [
      channel.guides.flatMap((address) => this.#guides.get(keyOf(address)) ?? []),
      (country && this.#byCountry.get(country)) || [],
      (this.#byCountry.get(null) ?? []).slice(0, MOST_GUIDES),
      this.isLong ? [] : this.#guides.values(),
    ];
    const possible = new Map<string, PossibleGuide>();
    for (const [rank, guides] of ranks.entries())
      for (const guide of guides)
        if (!possible.has(guide.key))
          possible.set(guide.key, { guide, rank, isMeant: rank < 2 || (rank === 2 && !this.isLong) });
    return [...possible.values()];
  }
}

/** Places in a list change, and addresses are too long for a record's name. */
const keyOf = (address: string) => stableNumber(address).toString(36);

/** Returns undefined when the list does not come, or does not come whole. */
export async function listGuides(playlist: Playlist, signal: AbortSignal, lists: SharedLists) {
  const list = new M3uList(playlist, lists, signal);
  const guides = await list.guides().catch(noneCame);
  if (!guides) return undefined;
  // Most lists name none, and are not read any further.
  const channels = guides.addresses.length === 0 ? [] : await list.channels().catch(noneCame);
  if (!channels) return undefined;
  const streams = channels.map(({ id, name, guideId, guideName, group, guideShift, guides: named }) => {
    const shift = guideShift ?? guides.shift ?? 0;
    return { id, name, guideId, guideName, group, shift, guides: named };
  });
  return new GuideSource(
    [...guides.addresses, ...channels.flatMap((channel) => channel.guides)],
    await ListedChannels.of(streams),
  );
}

/** What fails on the way is a `Failure` already. Anything else is a fault of ours, unless the provider sent no whole list. */
function noneCame(error: unknown) {
  const isExpected = error instanceof NoRows || error instanceof ShorterList || toFailure(error) === error;
  if (!isExpected && toFailure(error).code !== 'aborted') reportBug('list of guides not read:', error);
  return undefined;
}

/**
 * The guide of a large server has 300 MB, so it is only read when the server tells nothing of single channels. Some
 * tell of them, and have none either.
 */
export async function serverGuide(playlist: Playlist, signal: AbortSignal) {
  const server = new XtreamServer(playlist, signal);
  const [rows, categories] = await Promise.all([server.items('live'), server.categories('live')]);
  const groups = new Map(categories?.map((category) => [category.category_id, category.category_name]));
  const listed = rows?.map((row) => ({
    id: Number(row.stream_id),
    guideId: nonEmptyText(row.epg_channel_id) ?? '',
    name: nonEmptyText(row.name) ?? '',
    guideName: '',
    group: groups.get(String(row.category_id)) ?? '',
    shift: 0,
    guides: NONE_NAMED,
  }));
  if (!listed) return undefined;
  const known = listed.filter(({ guideId }) => guideId);
  const step = Math.max(1, known.length / SAMPLED);
  for (let at = 0; at < known.length; at += step) {
    const { id } = known[Math.floor(at)]!;
    if ((await server.guide(String(id), false))?.length) return 'by channel';
  }
  return new GuideSource([server.guideAddress], await ListedChannels.of(listed));
}
const NONE_NAMED: readonly string[] = [];
