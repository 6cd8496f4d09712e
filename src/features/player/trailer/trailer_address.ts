const VIDEO_ID = /^[A-Za-z0-9_-]{11}$/;
const YOUTUBE_HOST = /(^|\.)youtube(-nocookie)?\.com$/;

export interface TrailerAddress {
  /** Always an http or https address, so that it is safe to open outside the application. */
  readonly trailerUrl: string;
  /** Set for YouTube videos, which can be embedded. */
  readonly videoId: string | null;
}

/** Accepts a web address or a bare YouTube id, as providers send both. Returns null for anything else. */
export function readTrailerAddress(text: string): TrailerAddress | null {
  const address = text.trim();
  if (VIDEO_ID.test(address))
    return { trailerUrl: `https://www.youtube.com/watch?v=${address}`, videoId: address };
  if (!URL.canParse(address)) return null;
  const url = new URL(address);
  if (url.protocol !== 'http:' && url.protocol !== 'https:') return null;
  const id = videoIdOf(url) ?? '';
  return { trailerUrl: url.href, videoId: VIDEO_ID.test(id) ? id : null };
}

function videoIdOf({ hostname, pathname, searchParams }: URL) {
  if (hostname === 'youtu.be') return pathname.slice(1);
  if (!YOUTUBE_HOST.test(hostname)) return null;
  return searchParams.get('v') ?? /^\/(?:embed|shorts|v)\/([^/]+)/.exec(pathname)?.[1];
}
