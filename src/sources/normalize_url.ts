/** An address as people type it: "tv.example:8080 " is meant to be one of http. */
export function normalizeUrl(text: string) {
  const address = text.trim();
  return address === '' || /^[a-z][a-z0-9+.-]*:\/\//i.test(address) ? address : `http://${address}`;
}
