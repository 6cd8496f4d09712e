import type { Context } from 'hono';
import type { PinnedChannel } from '#api/channel_health.ts';
import { integerOf, listOf, recordOf, textOf } from '../../unknown.ts';
import { missing, type SignedIn } from '../calls.ts';
import { findPlaylist } from '../playlists.ts';
import { answer, bodyOf, created, done, routes } from '../routes.ts';

type Pin = Omit<PinnedChannel, 'position'>;

/** A playlist's pinned channels, stored in display order. */
export function pinnedChannelRoutes() {
  return routes()
    .get('/playlists/:id/pinned-channels', (context) =>
      answer(context, { channels: pinsOf(context).rows.map((pin, position) => ({ ...pin, position })) }),
    )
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
      };
      const { rows, put } = pinsOf(context);
      await put([pin, ...rows.filter(({ channelIndex }) => channelIndex !== pin.channelIndex)]);
      return created(context, {});
    })
    .patch('/playlists/:id/pinned-channels/reorder', async (context) => {
      const order = listOf((await bodyOf(context)).order).map(recordOf);
      const positionOf = (pin: Pin) =>
        integerOf(order.find(({ channelIndex }) => channelIndex === pin.channelIndex)?.position) ?? -1;
      const { rows, put } = pinsOf(context);
      await put(rows.toSorted((a, b) => positionOf(a) - positionOf(b)));
      return done(context);
    })
    .delete('/playlists/:id/pinned-channels/:index', async (context) => {
      const { rows, put } = pinsOf(context);
      await put(rows.filter(({ channelIndex }) => String(channelIndex) !== context.req.param('index')));
      return done(context);
    });
}

function pinsOf(context: Context<SignedIn>) {
  const { household } = context.var;
  const key = `playlist/${findPlaylist(household, context.req.param('id')).id}/pinned-channels`;
  return { rows: household.list<Pin>(key), put: (rows: Pin[]) => household.put(key, rows) };
}
