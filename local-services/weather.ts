import type { HttpBindings } from '@hono/node-server';
import { createMiddleware } from 'hono/factory';

/** A simulated network fault. With no field set, the response is normal. */
export interface Storm {
  /**
   * Strict providers answer with status 429 beyond so many calls in ten seconds. Goes
   * together with other faults.
   */
  mostIn10s?: number;
  /** Only calls of this method. */
  method?: string;
  /** How many calls it hits; all of them when left out. */
  times?: number;
  lateMs?: number;
  /** Answers with this status and `body` in place of the real answer. */
  status?: number;
  /** Without `status`, it is sent with status 200 to simulate a garbage response. */
  body?: string;
  /** Does not announce how long `body` is, like most servers that write their answer as they go. */
  hidesLength?: boolean;
  /** Cuts the real response off after this many bytes. Works for streams too. */
  cutAfterBytes?: number;
  /** The connection is closed without an answer. */
  reset?: boolean;
  /** No answer, and the connection stays open. */
  silent?: boolean;
  /** Called when the call arrives. The answer waits for the promise. */
  wait?: () => Promise<void>;
}

interface Front {
  place: string;
  storm: Storm;
  left: number;
  /** When the latest calls came, where their number is limited. */
  times: number[];
}

/**
 * Bad weather on demand, for tests of what clients do in it:
 *
 *     services.weather.on('/player/bootstrap', { status: 503, times: 2 });
 *     services.weather.on('action=get_live_streams', { cutAfterBytes: 500 });
 *     services.weather.on('player_api', { mostIn10s: 80 });
 *     services.weather.clear();
 *
 *     const answer = services.weather.hold('/player/bootstrap');
 *     await answer.arrived;
 *     answer.release();
 *
 * It hits calls whose path and query contain the text; of several the one set last.
 * A service takes part with `app.use(weather.over)` before its routes.
 */
export class Weather {
  #fronts: Front[] = [];

  on(place: string, storm: Storm) {
    this.#fronts.unshift({ place, storm, left: storm.times ?? Number.POSITIVE_INFINITY, times: [] });
  }

  /** Holds the answers until `release`. `arrived` resolves with the first call. */
  hold(place: string, storm: Storm = {}) {
    let noteArrival = () => {};
    let release = () => {};
    const arrived = new Promise<void>((resolve) => {
      noteArrival = resolve;
    });
    const released = new Promise<void>((resolve) => {
      release = resolve;
    });
    const wait = () => {
      noteArrival();
      return released;
    };
    this.on(place, { ...storm, wait });
    return { arrived, release };
  }

  /** Clears all faults, or only those set for `place`. */
  clear(place?: string) {
    this.#fronts = place === undefined ? [] : this.#fronts.filter((front) => front.place !== place);
  }

  /** Returns the fault for this call and counts it against `times`. For servers that are not Hono apps. */
  strike(method: string, pathAndQuery: string): Storm | null {
    const fronts = this.#fronts.filter(
      ({ place, storm, left }) =>
        left > 0 && pathAndQuery.includes(place) && (!storm.method || storm.method === method),
    );
    if (fronts.some(isOverLimit)) return { status: 429, body: 'Too many requests' };
    const front = fronts.find(({ storm }) => storm.mostIn10s === undefined);
    if (!front) return null;
    front.left--;
    return front.storm;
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
    await storm.wait?.();
    if (storm.silent) await new Promise(() => {});
    if (storm.reset) {
      socket?.resetAndDestroy();
      await new Promise(() => {});
    }
    if (storm.status !== undefined || storm.body !== undefined) {
      const isBare = storm.status === 204 || storm.status === 304;
      const text = storm.body ?? '{"success":false,"message":"Bad weather"}';
      return new Response(isBare ? null : storm.hidesLength ? new Blob([text]).stream() : text, {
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

function isOverLimit(front: Front) {
  const { mostIn10s } = front.storm;
  if (mostIn10s === undefined) return false;
  const now = Date.now();
  front.times = [...front.times.filter((time) => now - time < 10_000), now];
  return front.times.length > mostIn10s;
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
