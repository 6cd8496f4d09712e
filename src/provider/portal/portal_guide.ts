import { HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { objectsOf, type Row } from '#core/read_values.ts';
import { orNull } from '#core/services/failure.ts';

import type { ProviderGuide } from '../provider_client.ts';
import type { ProviderWork } from '../provider_work.ts';
import { guideRowOf } from './portal_rows.ts';
import type { PortalSession } from './portal_session.ts';

const KEPT_MS = HOUR_MS;
/** After a guide that could not be loaded. */
const RETRY_MS = MINUTE_MS;
/** The television's guide reaches one day ahead. */
const HOURS = 24;
const WHOLE_GUIDE_TIMEOUT_MS = 30_000;
const MOST_BYTES = 40 * 2 ** 20;

/** Rows by the id of their channel. */
type WholeGuide = ReadonlyMap<number, readonly Row[]>;

/**
 * Reads a portal's programmes in the session of its lists: those of all channels in
 * one request, once an hour.
 */
export class PortalGuide implements ProviderGuide {
  readonly isOnlyOnDevice = true;
  #whole: { until: number; guide: Promise<WholeGuide | null> } | null = null;

  constructor(
    private readonly work: ProviderWork,
    private readonly session: PortalSession,
  ) {}

  async getShortEpg(streamId: number, limit: number) {
    const whole = await this.#wholeGuide();
    if (whole && whole.size > 0) return comingOf(whole, streamId).slice(0, limit);
    // Some portals only tell the programmes of one channel at a time.
    const answer = await this.session.js(`type=itv&action=get_short_epg&ch_id=${streamId}&size=${limit}`);
    return Array.isArray(answer?.js) ? objectsOf(answer.js).map(guideRowOf) : null;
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

  /** Null when it could not be loaded, which does not mean that there are no programmes. */
  #wholeGuide() {
    if (this.#whole && Date.now() < this.#whole.until) return this.#whole.guide;
    const whole = { until: Date.now() + KEPT_MS, guide: this.#load().catch(orNull) };
    void whole.guide.then((found) => {
      if (!found) whole.until = Date.now() + RETRY_MS;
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

const comingOf = (whole: WholeGuide, streamId: number) =>
  (whole.get(streamId) ?? []).filter((row) => Number(row.stop_timestamp) * 1000 > Date.now());
