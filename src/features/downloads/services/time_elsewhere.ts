import { isThisMachine } from '#core/net/this_machine.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { Http } from '#platform/platform.ts';

const LIMITS = { connectMs: 5000, headMs: 5000 };

/**
 * Returns the time on the first of these servers that tells it, or null. Servers on this machine do not
 * count, because they share its clock.
 */
export async function timeElsewhere(http: Pick<Http, 'request'>, addresses: readonly string[]) {
  const elsewhere = addresses.filter((address) => URL.canParse(address) && !isThisMachine(address));
  const origins = new Set(elsewhere.map((address) => new URL(address).origin));
  for (const address of origins) {
    const stop = new AbortController();
    try {
      const { headers } = await http.request({ address, ...LIMITS }, stop.signal);
      const date = headers.find(([name]) => name.toLowerCase() === 'date')?.[1];
      if (date && !Number.isNaN(Date.parse(date))) return Date.parse(date);
    } catch (error) {
      ignoreExpectedFailure(error);
    } finally {
      stop.abort();
    }
  }
  return null;
}
