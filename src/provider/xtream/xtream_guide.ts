/*
 * Fetches programme listings through a shared queue of turns and works out how the server's
 * written times map to instants. Listing requests carry the generation of the client they began
 * with, and the zone is kept for one generation. The zone comes from the server's clock and its
 * named time zone: the name is followed where the clock agrees or is missing, otherwise the
 * clock's fixed offset serves.
 */
import { DAY_MS, MINUTE_MS } from '#core/days.ts';
import { isObject, objectsOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ProviderGuide, ServerZone } from '../provider_client.ts';
import { GuideTurns } from './guide_turns.ts';

const QUARTER_HOUR_MS = 900_000;
const SHORT_MS = 6000;
const TABLE_MS = 10_000;

/** The part of the Xtream client that the guide needs. */
interface XtreamRequests {
  readonly generation: number;
  readonly isOverasked?: boolean;
  playerApi(
    action: string,
    parameters?: Readonly<Record<string, string>>,
    options?: { timeoutMs: number },
  ): Promise<unknown>;
  xtreamAction(action: string): Promise<unknown>;
}

export class XtreamGuide implements ProviderGuide {
  readonly isOnlyOnDevice = false;
  readonly #turns = new GuideTurns();
  #request: { generation: number; zone: Promise<ServerZone | null> } | null = null;

  constructor(private readonly xtream: XtreamRequests) {}

  get isResting() {
    return this.xtream.isOverasked === true;
  }

  getShortEpg(streamId: number, limit: number, { isBackground = false } = {}) {
    const parameters = { stream_id: String(streamId), limit: String(limit) };
    return this.#listings('get_short_epg', parameters, SHORT_MS, isBackground);
  }

  getSimpleDataTable(streamId: number) {
    return this.#listings('get_simple_data_table', { stream_id: String(streamId) }, TABLE_MS);
  }

  zone() {
    const { generation } = this.xtream;
    if (this.#request?.generation === generation) return this.#request.zone;
    // The promise itself is kept, so callers that come while it is pending share one request. The
    // identity check stops a late null answer from clearing the request of a newer generation.
    const zone: Promise<ServerZone | null> = this.xtream.xtreamAction('').then((answer) => {
      // A server that was away for a moment is asked again.
      if (answer === null && this.#request?.zone === zone) this.#request = null;
      return zoneOf(answer);
    });
    this.#request = { generation, zone };
    return zone;
  }

  async #listings(
    action: string,
    parameters: Readonly<Record<string, string>>,
    timeoutMs: number,
    isBackground = false,
  ) {
    const { generation } = this.xtream;
    const answer = await this.#turns.run(
      () => this.xtream.playerApi(action, parameters, { timeoutMs }),
      () => this.isResting || this.xtream.generation !== generation,
      isBackground,
    );
    // The list may stand under either key or be the answer itself. An empty array still counts as
    // a list; null means that there was none.
    const lists = isObject(answer) ? [answer.data, answer.epg_listings] : [answer];
    const list = lists.find(Array.isArray);
    return list ? objectsOf(list) : null;
  }
}

function zoneOf(answer: unknown): ServerZone | null {
  const server = isObject(answer) ? answer.server_info : null;
  if (!isObject(server)) return null;
  // A timestamp of zero or none becomes NaN, which carries through to the offset and marks the
  // clock as missing.
  const now = (wholeNumberOf(server.timestamp_now) || Number.NaN) * 1000;
  const written = Date.parse(`${textOf(server.time_now)?.replace(' ', 'T')}Z`);
  // The written time was parsed as if it were UTC, so the difference is the offset. Rounding drops
  // the seconds between both readings: 3,607,000 ms becomes 3,600,000.
  const presentOffset = Math.round((written - now) / QUARTER_HOUR_MS) * QUARTER_HOUR_MS;
  const offsetAt = offsetsOf(textOf(server.timezone));
  // Must be tested before offsetAt(now), as formatting NaN throws a RangeError.
  const hasClock = !Number.isNaN(presentOffset);
  // Some servers name a zone that their clock does not follow.
  if (!offsetAt || (hasClock && offsetAt(now) !== presentOffset))
    return hasClock ? (writtenMs) => writtenMs - presentOffset : null;
  return (writtenMs) => {
    // Around a clock change, the earlier offset holds unless only the later one gives this time.
    const [before, after] = [offsetAt(writtenMs - DAY_MS), offsetAt(writtenMs + DAY_MS)];
    // In Paris, 02:30 on 2026-10-25 happens twice: the offset before, two hours, gives 00:30 UTC,
    // where it still holds, so it is taken.
    const isAfter =
      before !== after && offsetAt(writtenMs - before) !== before && offsetAt(writtenMs - after) === after;
    return writtenMs - (isAfter ? after : before);
  };
}

/**
 * Returns a function that gives the named zone's offset from UTC at an instant, or null for an unknown name.
 */
function offsetsOf(timeZone: string | null) {
  if (!timeZone) return null;
  try {
    const format = new Intl.DateTimeFormat('en', { timeZone, timeZoneName: 'longOffset' });
    return (instantMs: number) => {
      // Plain "GMT" has no match and gives zero; "GMT+05:30" gives 330 minutes.
      const [, sign, hours = 0, minutes = 0] = /GMT([+-])(\d+):(\d+)/.exec(format.format(instantMs)) ?? [];
      return (sign === '-' ? -MINUTE_MS : MINUTE_MS) * (Number(hours) * 60 + Number(minutes));
    };
  } catch {
    return null;
  }
}
