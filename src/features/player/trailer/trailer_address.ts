const VIDEO_ID = /^[A-Za-z0-9_-]{11}$/;
const YOUTUBE_HOST = /(^|\.)youtube(-nocookie)?\.com$/;

export interface TrailerAddress {
  /** Always an http or https address, so that it is safe to open outside the application. */
  readonly trailerUrl: string;
  /** Set for videos that can be embedded: YouTube's, and those under the embed address itself. */
  readonly videoId: string | null;
}

/** Accepts a web address or a bare YouTube id, as providers send both. Returns null for anything else. */
export function readTrailerAddress(text: string, embedUrl?: string): TrailerAddress | null {
  const address = text.trim();
  if (VIDEO_ID.test(address))
    return { trailerUrl: `https://www.youtube.com/watch?v=${address}`, videoId: address };
  if (!URL.canParse(address)) return null;
  const url = new URL(address);
  if (url.protocol !== 'http:' && url.protocol !== 'https:') return null;
  const id =
    (embedUrl && url.href.startsWith(`${embedUrl}/`) ? url.pathname.split('/').at(-1) : videoIdOf(url)) ?? '';
  return { trailerUrl: url.href, videoId: VIDEO_ID.test(id) ? id : null };
}

function videoIdOf({ hostname, pathname, searchParams }: URL) {
  if (hostname === 'youtu.be') return pathname.slice(1);
  if (!YOUTUBE_HOST.test(hostname)) return null;
  return searchParams.get('v') ?? /^\/(?:embed|shorts|v)\/([^/]+)/.exec(pathname)?.[1];
}
