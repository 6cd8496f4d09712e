import { normalizeUrl } from '../normalize_url.ts';
import type { StreamHeaderMap } from '../streams/stream_headers.ts';

/** A portal, and the set-top box that may use it. */
export interface PortalCredentials {
  /** As the viewer typed it, perhaps with "/c/" or a file at its end. */
  readonly portalUrl: string;
  /** "00:1A:79:00:00:01" */
  readonly macAddress: string;
}

export function portalCredentials(portalUrl: string, macAddress: string): PortalCredentials {
  const digits = macAddress.replace(/[^\da-f]/gi, '').toUpperCase();
  return {
    portalUrl: normalizeUrl(portalUrl),
    macAddress: digits.length === 12 ? digits.match(/../g)!.join(':') : macAddress.trim().toUpperCase(),
  };
}

export const isSamePortal = (a: PortalCredentials | null, b: PortalCredentials | null) =>
  a === b || (a !== null && b !== null && a.portalUrl === b.portalUrl && a.macAddress === b.macAddress);

/** The headers that a portal requires for playback. The cookie is the login. */
export const portalPlaybackHeaders = (macAddress: string) =>
  ({
    'User-Agent':
      'Mozilla/5.0 (QtEmbedded; U; Linux; C) AppleWebKit/533.3 (KHTML, like Gecko) MAG200 stbapp ver: 2 rev: 250 Safari/533.3',
    'X-User-Agent': 'Model: MAG250; Link: WiFi',
    Cookie: `mac=${encodeURIComponent(macAddress)}`,
  }) satisfies StreamHeaderMap;
