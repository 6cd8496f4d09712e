const MASK = '***';
/** What a query may show: it tells the question, not who asks. */
const HARMLESS = /^(action|type|output|page|limit|language|(category|stream|series|vod)_id)$/i;
/**
 * /live/USER/PASSWORD/12.ts and /timeshift/USER/PASSWORD/60/…, also below a folder, and /USER/PASSWORD/12 without a word
 * in front. Users may be numbers; a single digit is the version of an interface.
 */
const LOGIN_IN_PATH =
  /^((?:\/[^/]+)*?\/(?:live|movie|series|timeshifts?|streaming|hls)\/|\/(?!api\/|\d\/))[^/]+\/[^/]+(?=\/(?:[^/]*\/)*\d[^/]*$)/i;
const TOKEN_IN_PATH = /\/(?![\da-f]{8}-[\da-f-]{27}(?=\/|$))(?=[^/]*\d)[\w%+=~-]{24,}(?=\/|$)/gi;

/** An address for logs: provider addresses hold user names, passwords, tokens and device numbers. */
export function maskAddress(address: string) {
  const url = URL.canParse(address) ? new URL(address) : null;
  if (!url?.host) return MASK;
  const login = url.username || url.password ? `${MASK}@` : '';
  const path = url.pathname.replace(LOGIN_IN_PATH, `$1${MASK}/${MASK}`).replace(TOKEN_IN_PATH, `/${MASK}`);
  const query = [...url.searchParams].map(
    ([name, value]) => `${name}=${HARMLESS.test(name) || value === '' ? value : MASK}`,
  );
  return `${url.protocol}//${login}${url.host}${path}${query.length > 0 ? `?${query.join('&')}` : ''}`;
}

/** Masks every address in a text. An apostrophe ends none: passwords keep theirs when they are encoded. */
export const maskAddresses = (text: string) => text.replace(/\b[a-z][\w+.-]*:\/\/[^\s"<>]+/gi, maskAddress);
