/*
 * Lists, adds, reorders and removes a playlist's pinned channels, which are stored as one array.
 * Each route obtains its rows from `pinsOf`, which first converts pins that are still known by
 * position, and the writing routes put the whole array back. Positions in answers are counted from
 * the array's order.
 */
import type { Context } from 'hono';
import type * as Api from '#api/index.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { integerOf, listOf, recordOf, textOf } from '../../unknown.ts';
import { missing, type SignedIn } from '../calls.ts';
import { findPlaylist } from '../playlists.ts';
import { answer, bodyOf, created, done, routes } from '../routes.ts';
import { readChannels } from './channel_list.ts';

interface Pin extends Omit<Api.PinnedChannel, 'position'> {
  /** Channels of M3U lists were once known by their position. */
  isStreamId?: true;
}

/** A playlist's pinned channels, stored in display order. */
export function pinnedChannelRoutes(lists: SharedLists) {
  return routes()
    .get('/playlists/:id/pinned-channels', async (context) => {
      const { rows } = await pinsOf(context, lists);
      return answer(context, {
        channels: rows.map(({ isStreamId: _, ...pin }, position) => ({ ...pin, position })),
      });
    })
    .post('/playlists/:id/pinned-channels', async (context) => {
      const body = await bodyOf(context);
      const pin = {
        channelIndex: integerOf(body.channelIndex) ?? missing('channelIndex'),
        channelName: textOf(body.channelName) ?? '',
        channelGroup: textOf(body.channelGroup) ?? '',
        logoUrl: textOf(body.logoUrl),
        resolution: textOf(body.resolution),
        audio: textOf(body.audio),
        pinnedAt: new Date().toISOString(),
        isStreamId: true as const,
      };
      // Read after the body has arrived, so that waiting for the body cannot make this write undo
      // another request's change.
      const { rows, put } = await pinsOf(context, lists);
      // Pinning a channel again moves it to the front: 8 added to 5, 8 gives 8, 5.
      await put([pin, ...rows.filter(({ channelIndex }) => channelIndex !== pin.channelIndex)]);
      return created(context, {});
    })
    .patch('/playlists/:id/pinned-channels/reorder', async (context) => {
      const order = listOf((await bodyOf(context)).order).map(recordOf);
      // Pins that the order does not mention get -1 and go first: 5, 8, 9 with 9 at 0 and 5 at 1
      // becomes 8, 9, 5.
      const positionOf = (pin: Pin) =>
        integerOf(order.find(({ channelIndex }) => channelIndex === pin.channelIndex)?.position) ?? -1;
      const { rows, put } = await pinsOf(context, lists);
      await put(rows.toSorted((a, b) => positionOf(a) - positionOf(b)));
      return done(context);
    })
    .delete('/playlists/:id/pinned-channels/:index', async (context) => {
      const { rows, put } = await pinsOf(context, lists);
      await put(rows.filter(({ channelIndex }) => String(channelIndex) !== context.req.param('index')));
      return done(context);
    });
}

async function pinsOf(context: Context<SignedIn>, lists: SharedLists) {
  const { household } = context.var;
  const playlist = findPlaylist(household, context.req.param('id'));
  const key = `playlist/${playlist.id}/pinned-channels`;
  const isByPosition = ({ isStreamId }: Pin) => playlist.type === 'M3U' && !isStreamId;
  if (household.list<Pin>(key).some(isByPosition)) {
    // If the list cannot be read, the old pins stay as they are and the next request tries again.
    const channels = await readChannels(playlist, lists).catch(() => null);
    const withStreamId = (pin: Pin): Pin[] => {
      const found = channels?.find(
        ({ name, group }) => name === pin.channelName && group === pin.channelGroup,
      );
      return found ? [{ ...pin, channelIndex: found.index, isStreamId: true }] : [];
    };
    // Read again, since the pins may have changed while the channels were loading.
    const rows = household.list<Pin>(key);
    if (channels)
      await household.put(
        key,
        rows.flatMap((pin) => (isByPosition(pin) ? withStreamId(pin) : pin)),
      );
  }
  return { rows: household.list<Pin>(key), put: (rows: Pin[]) => household.put(key, rows) };
}
