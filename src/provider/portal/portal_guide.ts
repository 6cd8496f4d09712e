import { HOUR_MS, isYoungerThan, MINUTE_MS, toUtcDay } from '#core/days.ts';
import { objectsOf, type Row, rowOf, wholeNumberOf } from '#core/read_values.ts';
import { orNull } from '#core/services/failure.ts';
import type { ProviderGuide } from '../provider_client.ts';
import type { ProviderWork } from '../provider_work.ts';
import { guideRowOf, readPortalList } from './portal_rows.ts';
import type { PortalSession } from './portal_session.ts';

const KEPT_MS = HOUR_MS;
/** After a guide that could not be loaded. */
const RETRY_MS = MINUTE_MS;
/** The television's guide reaches one day ahead. */
const HOURS = 24;
const WHOLE_GUIDE_TIMEOUT_MS = 30_000;
const MOST_BYTES = 40 * 2 ** 20;

/** So many channels are looked up in a table while the portal has told no programmes. */
const MOST_IN_VAIN = 5;
const TABLE_RESTS_MS = HOUR_MS;

/** Rows by the id of their channel. */
type WholeGuide = ReadonlyMap<number, readonly Row[]>;

/**
 * Reads a portal's programmes in the session of its lists: those of all channels in
 * one request, once an hour.
 */
export class PortalGuide implements ProviderGuide {
  readonly isOnlyOnDevice = true;
  #whole: { askedAt: number; keptMs: number; guide: Promise<WholeGuide | null> } | null = null;
  /** How the portal tells the programmes of a single channel. Null until it has told any. */
  #form: 'short' | 'table' | null = null;
  #inVain = 0;
  #tableLeftAt = 0;

  constructor(
    private readonly work: ProviderWork,
    private readonly session: PortalSession,
  ) {}

  async getShortEpg(streamId: number, limit: number) {
    const whole = await this.#wholeGuide();
    if (whole && whole.size > 0) return comingOf(whole, streamId).slice(0, limit);
    // Some portals only tell the programmes of one channel at a time.
    if (this.#form === 'table') return (await this.#readTable(streamId))?.slice(0, limit) ?? null;
    const short = await this.#readShort(streamId, limit);
    if (short && short.length > 0) this.#form = 'short';
    if (this.#form || isYoungerThan(TABLE_RESTS_MS, this.#tableLeftAt)) return short;
    return (await this.#tryTable(streamId))?.slice(0, limit) ?? short;
  }

  /** Without the past: the archive of a portal cannot be played, and nothing else shows what has ended. */
  async getSimpleDataTable(streamId: number) {
    const whole = await this.#wholeGuide();
    return whole && comingOf(whole, streamId);
  }

  /** All rows have timestamps. */
  async zone() {
    return null;
  }

  forget() {
    this.#whole = null;
  }

  async #readShort(streamId: number, limit: number) {
    const answer = await this.session.js(`type=itv&action=get_short_epg&ch_id=${streamId}&size=${limit}`);
    return Array.isArray(answer?.js) ? objectsOf(answer.js).map(guideRowOf) : null;
  }

  /** Null when the table tells nothing of the channel. */
  async #tryTable(streamId: number) {
    if (++this.#inVain === MOST_IN_VAIN) {
      this.#inVain = 0;
      this.#tableLeftAt = Date.now();
    }
    const rows = await this.#readTable(streamId).catch(orNull);
    if (!rows || rows.length === 0) return null;
    this.#form = 'table';
    return rows;
  }

  /** The page of today's table that has what is on, and the next one where that is the last on its page. */
  async #readTable(streamId: number) {
    const date = new Date(toUtcDay(Date.now())).toISOString().slice(0, 10);
    const readPage = async (page: number) => {
      const query = `type=epg&action=get_simple_data_table&ch_id=${streamId}&date=${date}&p=${page}`;
      const answer = await this.session.js(query);
      const rows = answer && readPortalList(answer.js)?.rows;
      return rows && { rows: rows.map(guideRowOf).filter(isComing), page: pageOf(answer.js) };
    };
    const first = await readPage(0);
    const isLast = first?.rows.length === 1;
    const next = isLast && first.page ? await readPage(first.page + 1).catch(orNull) : null;
    return first && [...first.rows, ...(next?.rows ?? [])];
  }

  /** Null when it could not be loaded, which does not mean that there are no programmes. */
  #wholeGuide() {
    if (this.#whole && isYoungerThan(this.#whole.keptMs, this.#whole.askedAt)) return this.#whole.guide;
    const whole = { askedAt: Date.now(), keptMs: KEPT_MS, guide: this.#load().catch(orNull) };
    void whole.guide.then((found) => {
      if (!found) Object.assign(whole, { askedAt: Date.now(), keptMs: RETRY_MS });
    });
    this.#whole = whole;
    return whole.guide;
  }

  async #load(): Promise<WholeGuide | null> {
    const reply = await this.session.ask(
      `type=itv&action=get_epg_info&period=${HOURS}`,
      async (question, signal) => {
        const patient = {
          headMs: WHOLE_GUIDE_TIMEOUT_MS,
          bodyMs: WHOLE_GUIDE_TIMEOUT_MS,
          maxBytes: MOST_BYTES,
        };
        const { items, answer } = await this.work.list(
          'fetchPortalGuide',
          { ...question, ...patient },
          signal,
        );
        return { ...answer, items };
      },
    );
    return reply?.kind === 'ok' ? new Map(reply.items) : null;
  }
}

const isComing = (row: Row) => Number(row.stop_timestamp) * 1000 > Date.now();
const comingOf = (whole: WholeGuide, streamId: number) => (whole.get(streamId) ?? []).filter(isComing);
/** Asked for page 0, a portal says which one it has sent. */
const pageOf = (js: unknown) => wholeNumberOf(rowOf(js).cur_page);
