/**
 * When an address last sent the embedded backend what it asked for. The page asks for the same lists, and strict
 * providers refuse the second request within a minute.
 */
const servedAt = new Map<string, number>();

const keyOf = (address: string) => (URL.canParse(address) ? new URL(address).href : address);

export function noteBackendServed(address: string) {
  servedAt.set(keyOf(address), Date.now());
}

export const backendServedAt = (address: string) => servedAt.get(keyOf(address)) ?? null;
