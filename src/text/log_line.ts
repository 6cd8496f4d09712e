/** Makes a line of the log: the time, the part of the application that speaks, and what it says without logins. */
export function logLine(part: string, ...things: readonly unknown[]) {
  const now = new Date();
  const time = `${now.toTimeString().slice(0, 8)}.${String(now.getMilliseconds()).padStart(3, '0')}`;
  const text = things.map(textOf).join(' ').replace(ADDRESSES, withoutLogin).replace(MAC_ADDRESSES, '…');
  return `${time} [${part}] ${text.replace(TERMINAL_COMMANDS, '')}`;
}

/** Also as servers write them in JSON, and as they stand in the query of another address. */
const ADDRESSES = /\b[a-z][\w+.-]*(?::|%3a)(?:\\?\/|%2f){2}[^\s"<>]+/gi;
const MAC_ADDRESSES = /\b[\da-f]{2}(?:(?::|-|%3a)[\da-f]{2}){5}\b/gi;
/** Names from outside can hold characters that would change the terminal's colours or clear it. */
const TERMINAL_COMMANDS = /(?![\n\t])\p{Cc}/gu;

/** As a stack names them. */
const OWN_SCRIPT =
  /^(?:file:|https?:\/\/(?:127\.0\.0\.1|localhost)(?::\d+)?\/[^?]+\.[cm]?[jt]sx?(?:\?[^:/]*)?:\d+:\d+\W*$)/i;
const PHP_SCRIPT = /[^/]+\.php$/;
const ENDING =
  /\.(?:avi|flv|gz|jpe?g|json|m3u8?|m4v|mkv|mov|mp4|mpd|mpe?g|png|srt|ts|vtt|webm|webp|wmv|xml|zip)$/i;
/** Parameters whose values say nothing about the viewer. */
const HARMLESS = /^(?:action|type|output|page|p|limit|language|(?:category|stream|series|vod|movie)_id)$/i;

/** A provider's addresses can hold a user name, a password or a token anywhere, so only what is none stays. */
function withoutLogin(found: string) {
  if (OWN_SCRIPT.test(found)) return found;
  const address = found.replaceAll('\\/', '/');
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url?.host) return '…';
  const path = url.pathname.replace(/\W+$/, '');
  const file = PHP_SCRIPT.exec(path)?.[0] ?? `…${ENDING.exec(path)?.[0] ?? ''}`;
  const harmless = [...url.searchParams].filter(([name]) => HARMLESS.test(name));
  const query = harmless.map(([name, value]) => `${name}=${value}`).join('&');
  return `${url.protocol}//${url.host}${path && `/${file}`}${query && `?${query}`}`;
}

function textOf(thing: unknown): string {
  // What can fail at any time needs no stack.
  if (!(thing instanceof Error) || thing.name === 'Failure') return String(thing);
  const cause = thing.cause === undefined ? '' : `\ncaused by ${textOf(thing.cause)}`;
  return (thing.stack || String(thing)) + cause;
}
