const MASK = '***';
/** Query parameters that are safe to log because they do not identify the user. */
const HARMLESS = /^(action|type|output|page|limit|language|(category|stream|series|vod)_id)$/i;
/**
 * Matches /live/USER/PASSWORD/12.ts and /timeshift/USER/PASSWORD/60/…, also below a folder, and a bare
 * /USER/PASSWORD/12. A user name may be numeric, but a single digit is taken to be an API version.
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

/**
 * Masks every address in a text. An apostrophe does not end an address, because encoded
 * passwords can contain one.
 */
export const maskAddresses = (text: string) => text.replace(/\b[a-z][\w+.-]*:\/\/[^\s"<>]+/gi, maskAddress);
