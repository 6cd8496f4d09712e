import type { HttpBindings } from '@hono/node-server';
import { createMiddleware } from 'hono/factory';

/** A simulated network fault. With no field set, the response is normal. */
export interface Storm {
  /** Only calls of this method. */
  method?: string;
  /** How many calls it hits; all of them when left out. */
  times?: number;
  lateMs?: number;
  /** Answers with this status and `body` in place of the real answer. */
  status?: number;
  /** Without `status`, it is sent with status 200 to simulate a garbage response. */
  body?: string;
  /** Cuts the real response off after this many bytes. Works for streams too. */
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
 *     services.weather.limit(80, 10_000);
 *     services.weather.clear();
 *
 * It hits calls whose path and query contain the text; of several the one set last.
 * A service takes part with `app.use(weather.over)` before its routes.
 */
export class Weather {
  #fronts: Front[] = [];
  #limit: { calls: number; withinMs: number } | null = null;
  /** When the latest calls came. */
  #times: number[] = [];

  on(place: string, storm: Storm) {
    this.#fronts.unshift({ place, storm, left: storm.times ?? Number.POSITIVE_INFINITY });
  }

  /** Answers with status 429 whatever exceeds this number of calls, as strict providers do. */
  limit(calls: number, withinMs: number) {
    this.#limit = { calls, withinMs };
  }

  /** Clears all faults, or only those set for `place`. */
  clear(place?: string) {
    if (place === undefined) this.#limit = null;
    this.#fronts = place === undefined ? [] : this.#fronts.filter((front) => front.place !== place);
  }

  /** Returns the fault for this call and counts it against `times`. For servers that are not Hono apps. */
  strike(method: string, pathAndQuery: string): Storm | null {
    if (this.#isOverLimit()) return { status: 429, body: 'Too many requests' };
    const front = this.#fronts.find(
      ({ place, storm, left }) =>
        left > 0 && pathAndQuery.includes(place) && (!storm.method || storm.method === method),
    );
    if (!front) return null;
    front.left--;
    return front.storm;
  }

  #isOverLimit() {
    if (!this.#limit) return false;
    const { calls, withinMs } = this.#limit;
    const now = Date.now();
    this.#times = [...this.#times.filter((time) => now - time < withinMs), now];
    return this.#times.length > calls;
  }

  readonly over = createMiddleware(async (context, next) => {
    const { pathname, search } = new URL(context.req.url);
    // CORS preflight requests do not count as calls.
    const isQuestion = context.req.method === 'OPTIONS';
    const storm = isQuestion ? null : this.strike(context.req.method, pathname + search);
    if (!storm) return next();
    // There is no socket when a test calls the app directly.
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
      // The bytes already passed on must reach the socket before it closes.
      setTimeout(hangUp, 20);
      return new Promise(() => {});
    },
  });
}
