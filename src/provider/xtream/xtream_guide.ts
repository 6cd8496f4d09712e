import { DAY_MS } from '#core/days.ts';
import { isObject, objectsOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ProviderGuide, ServerZone } from '../provider_client.ts';

const QUARTER_HOUR_MS = 900_000;

/** The part of the Xtream client that the guide needs. */
interface XtreamRequests {
  readonly generation: number;
  playerApi(action: string, parameters?: Readonly<Record<string, string>>): Promise<unknown>;
  xtreamAction(action: string): Promise<unknown>;
}

export class XtreamGuide implements ProviderGuide {
  readonly isOnlyOnDevice = false;
  #request: { generation: number; zone: Promise<ServerZone | null> } | null = null;

  constructor(private readonly xtream: XtreamRequests) {}

  getShortEpg(streamId: number, limit: number) {
    return this.#listings('get_short_epg', { stream_id: String(streamId), limit: String(limit) });
  }

  getSimpleDataTable(streamId: number) {
    return this.#listings('get_simple_data_table', { stream_id: String(streamId) });
  }

  zone() {
    const { generation } = this.xtream;
    if (this.#request?.generation === generation) return this.#request.zone;
    const zone: Promise<ServerZone | null> = this.xtream.xtreamAction('').then((answer) => {
      // A server that was away for a moment is asked again.
      if (answer === null && this.#request?.zone === zone) this.#request = null;
      return zoneOf(answer);
    });
    this.#request = { generation, zone };
    return zone;
  }

  async #listings(action: string, parameters: Readonly<Record<string, string>>) {
    const answer = await this.xtream.playerApi(action, parameters);
    const lists = isObject(answer) ? [answer.data, answer.epg_listings] : [answer];
    const list = lists.find(Array.isArray);
    return list ? objectsOf(list) : null;
  }
}

function zoneOf(answer: unknown): ServerZone | null {
  const server = isObject(answer) ? answer.server_info : null;
  if (!isObject(server)) return null;
  const now = (wholeNumberOf(server.timestamp_now) || Number.NaN) * 1000;
  const written = Date.parse(`${textOf(server.time_now)?.replace(' ', 'T')}Z`);
  const presentOffset = Math.round((written - now) / QUARTER_HOUR_MS) * QUARTER_HOUR_MS;
  const offsetAt = offsetsOf(textOf(server.timezone));
  const hasClock = !Number.isNaN(presentOffset);
  // Some servers name a zone that their clock does not follow.
  if (!offsetAt || (hasClock && offsetAt(now) !== presentOffset))
    return hasClock ? (writtenMs) => writtenMs - presentOffset : null;
  return (writtenMs) => {
    // Around a clock change, the earlier offset holds unless only the later one gives this time.
    const [before, after] = [offsetAt(writtenMs - DAY_MS), offsetAt(writtenMs + DAY_MS)];
    const isAfter =
      before !== after && offsetAt(writtenMs - before) !== before && offsetAt(writtenMs - after) === after;
    return writtenMs - (isAfter ? after : before);
  };
}

/** Returns a function that gives the named zone's offset from UTC at an instant, or null for an unknown name. */
function offsetsOf(timeZone: string | null) {
  if (!timeZone) return null;
  try {
    const format = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
    return (instantMs: number) => {
      const [, sign, hours = 0, minutes = 0] = /GMT([+-])(\d+):(\d+)/.exec(format.format(instantMs)) ?? [];
      return (sign === '-' ? -60_000 : 60_000) * (Number(hours) * 60 + Number(minutes));
    };
  } catch {
    return null;
  }
}
