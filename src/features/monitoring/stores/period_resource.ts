import { Resource } from '#core/resource.ts';
import { DEFAULT_PERIOD_DAYS } from '../services/monitoring_service.ts';

/**
 * Figures for a period that the viewer chooses. The previous figures stay until the new ones have arrived.
 */
export class PeriodResource<Value> extends Resource<Value> {
  #days = DEFAULT_PERIOD_DAYS;

  constructor(playlistId: string, fetch: (days: number, signal: AbortSignal) => Promise<Value>) {
    super({ scope: () => playlistId, fetch: (_, signal) => fetch(this.#days, signal) });
  }

  get days() {
    return this.#days;
  }

  /** Supersedes the request for the period chosen before. */
  choose(days: number) {
    this.#days = days;
    return this.refresh();
  }

  /** Returns to the default period. */
  clear() {
    this.#days = DEFAULT_PERIOD_DAYS;
    this.reset();
  }
}
