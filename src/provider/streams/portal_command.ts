/** Portals name a stream by the command with which a set-top box would play it: "ffmpeg http://…". */

const SCHEMES = /(?:https?|rtmp|rtsp|udp|rtp):\/\//gi;

export const cleanPortalCommand = (command: string) =>
  command
    .trim()
    .replace(/^(?:ffmpeg|ffrt\d?|auto)\s+/i, '')
    .trim()
    // Names a player of the box in place of the protocol.
    .replace(/^ffrt\d?:\/\//i, 'http://');

/**
 * Extracts a command's address and replaces a local host by the portal's. Returns null when there is none.
 */
export function normalizePortalCommand(command: string, portalBase: string) {
  const cleaned = cleanPortalCommand(command);
  const starts = [...cleaned.matchAll(SCHEMES)].map(({ index }) => index);
  if (starts.length === 0) return null;
  // A proxy of the box stands in front of the real address.
  const isBehindProxy = starts.length > 1 && isLocal(parse(cleaned.slice(starts[0], starts[1])));
  const text = cleaned.slice(isBehindProxy ? starts.at(-1) : starts[0]);
  const address = parse(text);
  if (!address?.hostname) return null;
  if (!isLocal(address)) return text;
  const portal = parse(portalBase);
  return portal?.host ? `${portal.protocol}//${portal.host}${address.pathname}${address.search}` : null;
}

/** Whether a command can be played as it stands. */
export function isDirectCommand(command: string) {
  const cleaned = cleanPortalCommand(command);
  const address = /^https?:\/\//i.test(cleaned) ? parse(cleaned) : null;
  return !!address?.hostname && !isLocal(address);
}

const parse = (text: string) => (URL.canParse(text) ? new URL(text) : null);
const isLocal = (address: URL | null) =>
  ['localhost', '127.0.0.1', '0.0.0.0'].includes(address?.hostname ?? '');
