import { type Context, Hono } from 'hono';
import { integerOf, listOf, recordOf, textOf } from '../../unknown.ts';
import { answer, bodyOf, missing, type SignedIn } from '../calls.ts';
import { findPlaylist } from '../playlists.ts';

interface Pin {
  channelIndex: number;
}

/** A playlist's pinned channels, stored in display order. */
export function pinnedChannelRoutes() {
  const path = '/playlists/:id/pinned-channels';
  return new Hono<SignedIn>()
    .get(path, (context) =>
      answer(context, { channels: pinsOf(context).rows.map((pin, position) => ({ ...pin, position })) }),
    )
    .post(path, async (context) => {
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
      return answer(context, {}, 201);
    })
    .patch(`${path}/reorder`, async (context) => {
      const order = listOf((await bodyOf(context)).order).map(recordOf);
      const positionOf = (pin: Pin) =>
        integerOf(order.find(({ channelIndex }) => channelIndex === pin.channelIndex)?.position) ?? -1;
      const { rows, put } = pinsOf(context);
      await put(rows.toSorted((a, b) => positionOf(a) - positionOf(b)));
      return answer(context);
    })
    .delete(`${path}/:index`, async (context) => {
      const { rows, put } = pinsOf(context);
      await put(rows.filter(({ channelIndex }) => String(channelIndex) !== context.req.param('index')));
      return answer(context);
    });
}

function pinsOf(context: Context<SignedIn>) {
  const { household } = context.var;
  const key = `playlist/${findPlaylist(household, context.req.param('id')).id}/pinned-channels`;
  return { rows: household.list<Pin>(key), put: (rows: Pin[]) => household.put(key, rows) };
}
