import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import type { ProviderHealth } from '../provider_health.ts';

const KEPT_MS = 10 * MINUTE_MS;
const MOST_KEPT = 200;

/** What a portal refuses although it knows the set-top box. A new handshake does not help there. */
export class RefusedActions {
  readonly #refusedAt = new Map<string, number>();

  constructor(private readonly health: Pick<ProviderHealth, 'isStillTrue'>) {}

  /** False again after ten minutes, or when the viewer asks. */
  has(query: string) {
    const refusedAt = this.#refusedAt.get(keyOf(query));
    return refusedAt !== undefined && isYoungerThan(KEPT_MS, refusedAt) && this.health.isStillTrue(refusedAt);
  }

  add(query: string) {
    this.#refusedAt.set(keyOf(query), Date.now());
    dropOldest(this.#refusedAt, MOST_KEPT);
  }

  delete(query: string) {
    this.#refusedAt.delete(keyOf(query));
  }
}

/** Each link counts by itself, because a portal may refuse only those of dead channels, and searches apart from lists. */
function keyOf(query: string) {
  if (query.includes('action=create_link')) return query;
  const action = /type=\w+&action=\w+/.exec(query)?.[0] ?? query;
  return query.includes('&search=') ? `${action}&search=` : action;
}
