/** Error statuses that say "not now": a session to renew, a server that is busy or being repaired. */
const PASSING: ReadonlySet<number> = new Set([401, 408, 425, 429]);

/**
 * Whether the same request may succeed later. One such answer is neither announced nor remembered for long;
 * only the second one in a row counts.
 */
export const isPassingStatus = (status: number) => status >= 500 || PASSING.has(status);
