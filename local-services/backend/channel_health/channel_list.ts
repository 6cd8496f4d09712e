import type * as Api from '#api/index.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { readChannelName } from '#text/channels/provider_name.ts';
import { isSeparatorName } from '#text/channels/separator_names.ts';
import { textOf } from '../../unknown.ts';
import type { Playlist } from '../playlists.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';
import { Refused } from '../refused.ts';

export interface Channel {
  /** The stream id by which devices know the channel as well. */
  index: number;
  name: string;
  group: string;
  logoUrl: string | undefined;
  /** The two labels come from the name. */
  resolution: string | undefined;
  audio: string | undefined;
  /** Contains the login, so it never leaves the backend. */
  address: string;
  /** With which it has to be opened, if the list says so. */
  headers?: Readonly<Record<string, string>> | undefined;
}

const NO_GROUP = '-';

const READERS: Record<
  Api.PlaylistType,
  (playlist: Playlist, lists: SharedLists) => Promise<Channel[] | undefined>
> = {
  M3U: readM3u,
  XTREAM: readXtream,
  MAC_PORTAL: async () => {
    const code = 'MAC_PORTAL_NOT_SUPPORTED';
    throw new Refused(422, 'The channels of a portal cannot be scanned', { code });
  },
};

export async function readChannels(playlist: Playlist, lists: SharedLists): Promise<Channel[]> {
  const channels = await READERS[playlist.type](playlist, lists);
  if (!channels) throw new Refused(502, 'The provider does not answer', { code: 'PROVIDER_REFUSES_SERVER' });
  // Section headings have no stream, which does not mean that they are down.
  return channels.filter(({ name }) => !isSeparatorName(name));
}

async function readXtream(playlist: Playlist) {
  const server = new XtreamServer(playlist);
  const [categories, rows] = await Promise.all([server.categories('live'), server.items('live')]);
  const groups = new Map(categories?.map((category) => [category.category_id, category.category_name]));
  return (categories && rows)
    ?.filter((row) => Number.isSafeInteger(Number(row.stream_id)))
    .map((row) => ({
      ...describe(String(row.name ?? ''), groups.get(String(row.category_id)), textOf(row.stream_icon)),
      index: Number(row.stream_id),
      address: server.streamAddress('live', String(row.stream_id), playlist.liveUrlFormat ?? 'ts'),
    }));
}

async function readM3u(playlist: Playlist, lists: SharedLists) {
  // A list that breaks off is reported like one that never came.
  const channels = await new M3uList(playlist, lists).channels().catch(() => undefined);
  return channels?.map(({ id, name, group, logo, address, headers }) => ({
    ...describe(name, group, logo),
    index: id,
    address,
    headers,
  }));
}

const describe = (name: string, group: string | undefined, logoUrl: string | undefined) => ({
  name,
  group: group || NO_GROUP,
  logoUrl: logoUrl || undefined,
  resolution: readChannelName(name).quality ?? undefined,
  audio: /\batmos\b/i.test(name) ? 'Atmos' : /\b5\.1\b/.test(name) ? '5.1' : undefined,
});
