/** Completes an address as people type it: "tv.example:8080 " means http. */
export function normalizeUrl(text: string) {
  const address = text.trim();
  return address === '' || /^[a-z][a-z0-9+.-]*:\/\//i.test(address) ? address : `http://${address}`;
}

/**
 * Returns null for an address that cannot be requested. Browsers accept "http://my
 * server", but Node does not.
 */
export function parseAddress(address: string) {
  const url = URL.canParse(address) ? new URL(address) : null;
  return url && url.hostname !== '' && !url.hostname.includes('%') ? url : null;
}
