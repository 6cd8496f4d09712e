import { isObject, textOf, wholeNumberOf } from '../catalogue/row_facts.ts';
import type { XtreamClient } from './xtream_client.ts';

const QUARTER_HOUR_MS = 900_000;

/** How far the server's clock is ahead of universal time: by it are written the times of its guide. */
export class XtreamServerClock {
  #asked: { generation: number; offsetMs: Promise<number | null> } | null = null;

  constructor(private readonly xtream: Pick<XtreamClient, 'generation' | 'xtreamAction'>) {}

  /** Null when the server does not tell. */
  zoneOffsetMs() {
    const { generation } = this.xtream;
    if (this.#asked?.generation === generation) return this.#asked.offsetMs;
    const offsetMs: Promise<number | null> = this.xtream.xtreamAction('').then((answer) => {
      // A server that was away for a moment is asked again.
      if (answer === null && this.#asked?.offsetMs === offsetMs) this.#asked = null;
      return offsetOf(answer);
    });
    this.#asked = { generation, offsetMs };
    return offsetMs;
  }
}

function offsetOf(answer: unknown) {
  const server = isObject(answer) ? answer.server_info : null;
  if (!isObject(server)) return null;
  const written = Date.parse(`${textOf(server.time_now)?.replace(' ', 'T')}Z`);
  const offset = written - (wholeNumberOf(server.timestamp_now) || Number.NaN) * 1000;
  return Number.isNaN(offset) ? null : Math.round(offset / QUARTER_HOUR_MS) * QUARTER_HOUR_MS;
}
