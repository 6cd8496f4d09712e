/** An address as people type it: "tv.example:8080 " is meant to be one of http. */
export function normalizeUrl(text: string) {
  const address = text.trim();
  return address === '' || /^[a-z][a-z0-9+.-]*:\/\//i.test(address) ? address : `http://${address}`;
}

/** Browsers take "http://my server" for an address, and Node does not. Null when nothing can be asked there. */
export function parseAddress(address: string) {
  const url = URL.canParse(address) ? new URL(address) : null;
  return url && url.hostname !== '' && !url.hostname.includes('%') ? url : null;
}
