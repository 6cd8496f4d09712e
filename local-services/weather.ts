import type { HttpBindings } from '@hono/node-server';
import { createMiddleware } from 'hono/factory';

/** What happens to an answer. Without any member it comes as always. */
export interface Storm {
  /** Only calls of this method. */
  method?: string;
  /** How many calls it hits; all of them when left out. */
  times?: number;
  lateMs?: number;
  /** Answers with this status and `body` in place of the real answer. */
  status?: number;
  /** Alone it comes with status 200: garbage. */
  body?: string;
  /** The real answer breaks off after so many bytes, streams too. */
  cutAfterBytes?: number;
  /** The connection is closed without an answer. */
  reset?: boolean;
  /** No answer, and the connection stays open. */
  silent?: boolean;
}

interface Front {
  place: string;
  storm: Storm;
  left: number;
}

/**
 * Bad weather on demand, for tests of what clients do in it:
 *
 *     services.weather.on('/player/bootstrap', { status: 503, times: 2 });
 *     services.weather.on('action=get_live_streams', { cutAfterBytes: 500 });
 *     services.weather.clear();
 *
 * It hits calls whose path and query contain the text; of several the one set last.
 * A service takes part with `app.use(weather.over)` before its routes.
 */
export class Weather {
  #fronts: Front[] = [];

  on(place: string, storm: Storm) {
    this.#fronts.unshift({ place, storm, left: storm.times ?? Number.POSITIVE_INFINITY });
  }

  /** All of it, or only what was set for this place. */
  clear(place?: string) {
    this.#fronts = place === undefined ? [] : this.#fronts.filter((front) => front.place !== place);
  }

  /** What hits this call; it counts as one of its times. For answers that don't come from a Hono app. */
  strike(method: string, pathAndQuery: string): Storm | null {
    const front = this.#fronts.find(
      ({ place, storm, left }) =>
        left > 0 && pathAndQuery.includes(place) && (!storm.method || storm.method === method),
    );
    if (!front) return null;
    front.left--;
    return front.storm;
  }

  readonly over = createMiddleware(async (context, next) => {
    const { pathname, search } = new URL(context.req.url);
    // Browsers ask before some calls whether they may; that is no call yet.
    const isQuestion = context.req.method === 'OPTIONS';
    const storm = isQuestion ? null : this.strike(context.req.method, pathname + search);
    if (!storm) return next();
    // Missing when a test asks the app without a port.
    const socket = (context.env as Partial<HttpBindings> | undefined)?.incoming?.socket;
    if (storm.lateMs) await new Promise((resolve) => setTimeout(resolve, storm.lateMs));
    if (storm.silent) await new Promise(() => {});
    if (storm.reset) {
      socket?.resetAndDestroy();
      await new Promise(() => {});
    }
    if (storm.status !== undefined || storm.body !== undefined) {
      const isBare = storm.status === 204 || storm.status === 304;
      return new Response(isBare ? null : (storm.body ?? '{"success":false,"message":"Bad weather"}'), {
        status: storm.status ?? 200,
        headers: { 'Content-Type': 'application/json', 'Access-Control-Allow-Origin': '*' },
      });
    }
    await next();
    if (storm.cutAfterBytes !== undefined && context.res.body) {
      const cut = cutAfter(storm.cutAfterBytes, () => socket?.destroySoon());
      context.res = new Response(context.res.body.pipeThrough(cut), context.res);
    }
  });
}

function cutAfter(bytes: number, hangUp: () => void) {
  let left = bytes;
  return new TransformStream<Uint8Array, Uint8Array>({
    transform(piece, controller) {
      if (left > 0) controller.enqueue(piece.subarray(0, left));
      left -= piece.length;
      if (left > 0) return;
      // What was handed on has to reach the socket before it closes.
      setTimeout(hangUp, 20);
      return new Promise(() => {});
    },
  });
}
