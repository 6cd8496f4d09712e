import { lookup } from 'node:dns/promises';
import { once } from 'node:events';
import { connect, isIP } from 'node:net';
import { sum } from './check_history.ts';

const PINGS = 3;
const PING_TIMEOUT_MS = 3000;

export function endpointOf(address: string) {
  const { hostname, port, protocol } = new URL(address);
  const isSecure = protocol === 'https:';
  return { hostname, port: Number(port) || (isSecure ? 443 : 80), protocol: isSecure ? 'HTTPS' : 'HTTP' };
}

/**
 * Times the name lookup and a few TCP handshakes. What could not be measured is left out, and so is the
 * bandwidth: measuring it would take one of the subscription's few stream connections.
 */
export async function measureNetwork(address: string) {
  const { hostname, port } = endpointOf(address);
  const host = hostname.replace(/^\[|\]$/g, '');
  const start = performance.now();
  const resolved = await lookup(host).catch(() => null);
  const dnsLookupMs = Math.ceil(performance.now() - start);
  const times: number[] = [];
  while (resolved && times.length < PINGS) {
    const time = await timeHandshake(resolved.address, port);
    if (time === null) break;
    times.push(time);
  }
  const differences = times.slice(1).map((time, index) => Math.abs(time - times[index]!));
  return {
    ...(resolved && !isIP(host) && { dnsLookupMs }),
    // The fastest one, because other work in this process can only add to the time.
    ...(times.length > 0 && { pingMs: Math.ceil(Math.min(...times)) }),
    ...(differences.length > 0 && { jitterMs: Math.round(sum(differences) / differences.length) }),
    measuredAt: new Date().toISOString(),
  };
}

async function timeHandshake(host: string, port: number) {
  const start = performance.now();
  const socket = connect({ host, port }).on('error', () => {}); // `once` below reports the error.
  return once(socket, 'connect', { signal: AbortSignal.timeout(PING_TIMEOUT_MS) })
    .then(
      () => performance.now() - start,
      () => null,
    )
    .finally(() => socket.destroy());
}
