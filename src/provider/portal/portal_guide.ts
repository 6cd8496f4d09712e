import { HOUR_MS } from '#core/days.ts';
import { objectsOf, type Row } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

import type { ProviderGuide } from '../provider_client.ts';
import type { ProviderWork } from '../provider_work.ts';
import { guideRowOf } from './portal_rows.ts';
import type { PortalSession } from './portal_session.ts';

const KEPT_MS = HOUR_MS;
/** The television's guide reaches one day ahead. */
const HOURS = 24;
const WHOLE_GUIDE_TIMEOUT_MS = 30_000;
const MOST_BYTES = 40 * 2 ** 20;

/** Rows by the id of their channel. */
type WholeGuide = ReadonlyMap<number, readonly Row[]>;

/** Reads a portal's programmes in the session of its lists: those of all channels in one request, once an hour. */
export class PortalGuide implements ProviderGuide {
  readonly isOnlyOnDevice = true;
  #whole: { loadedAt: number; guide: Promise<WholeGuide> } | null = null;

  constructor(
    private readonly work: ProviderWork,
    private readonly session: PortalSession,
  ) {}

  async getShortEpg(streamId: number, limit: number) {
    const whole = await this.#wholeGuide();
    if (whole.size > 0) return comingOf(whole, streamId).slice(0, limit);
    // Some portals only tell the programmes of one channel at a time.
    const answer = await this.session.js(`type=itv&action=get_short_epg&ch_id=${streamId}&size=${limit}`);
    return Array.isArray(answer?.js) ? objectsOf(answer.js).map(guideRowOf) : null;
  }

  /** Without the past: the archive of a portal cannot be played, and nothing else shows what has ended. */
  async getSimpleDataTable(streamId: number) {
    return comingOf(await this.#wholeGuide(), streamId);
  }

  /** All rows have timestamps. */
  async zone() {
    return null;
  }

  #wholeGuide() {
    if (this.#whole && Date.now() - this.#whole.loadedAt < KEPT_MS) return this.#whole.guide;
    const guide = this.#load().catch((error): WholeGuide => {
      ignoreExpectedFailure(error);
      return new Map();
    });
    this.#whole = { loadedAt: Date.now(), guide };
    return guide;
  }

  async #load(): Promise<WholeGuide> {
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
    return new Map(reply?.items);
  }
}

const comingOf = (whole: WholeGuide, streamId: number) =>
  (whole.get(streamId) ?? []).filter((row) => Number(row.stop_timestamp) * 1000 > Date.now());
