import { normalizeUrl } from '#provider/normalize_url.ts';

/** A link of an Xtream server that carries its login. */
export interface XtreamLink {
  /** The address without the server's API paths. */
  readonly baseUrl: string;
  readonly username: string;
  readonly password: string;
}

const ENDPOINTS = ['get.php', 'player_api.php', 'xmltv.php'];

/** Null for any other link. */
export function parseXtreamLink(text: string): XtreamLink | null {
  const address = normalizeUrl(text);
  if (!URL.canParse(address)) return null;
  const { protocol, host, hostname, pathname, searchParams } = new URL(address);
  if (!hostname || (protocol !== 'http:' && protocol !== 'https:')) return null;
  const username = searchParams.get('username')?.trim();
  const password = searchParams.get('password')?.trim();
  if (!username || !password) return null;
  const folders = pathname.split('/').filter(Boolean);
  const end = folders.findLastIndex((folder) => ENDPOINTS.includes(folder.toLowerCase()));
  const path = folders.slice(0, Math.max(end, 0)).map((folder) => `/${folder}`);
  return { baseUrl: `${protocol}//${host}${path.join('')}`, username, password };
}

/** A link that an e-mail has broken in two goes on in a line with a parameter, but without a blank or a link of its own. */
const BROKEN_LINK = /(https?:\/\/\S+)[^\S\n]*\n((?=\S*&\w+=)(?!\S*:\/\/)\S+)(?=[^\S\n]*(?:\n|$))/i;
const withWholeLink = (text: string) => text.replace(BROKEN_LINK, '$1$2');

/** Finds the first link in a message, without trailing punctuation. */
export const extractFirstLink = (text: string) =>
  /https?:\/\/\S+/i.exec(withWholeLink(text))?.[0].replace(/[.,;:!?)\]}>»"'’]+$/, '') ?? null;

/** Labels in messages that list a login as "Server: … User: … Password: …", in the supported languages. */
const LABELS = {
  username: /(?:user ?name|user|login|identifiant|utilisateur|usuario|usuário|utilizador|اسم المستخدم)/,
  password: /(?:password|pass|mot de passe|contraseña|senha|palavra-passe|كلمة المرور)/,
};
const MAC_ADDRESS = /(?<![\da-f:-])[\da-f]{2}(?:[:-][\da-f]{2}){5}(?![\da-f:-])/i;
/** The links of some M3U lists contain the MAC address of the box that they were made for. */
const LIST_LINK = /\.m3u8?(?:$|[?&#])|\/get\.php(?:$|\?)|[?&]type=m3u/i;
const BARE_ADDRESS = /(?:[a-z\d-]+\.)+[a-z\d-]+(?::\d+(?:\/\S*)?|\/\S+)/i;

export interface PastedSubscription {
  readonly link: string;
  readonly login: XtreamLink | null;
  /** With one, the link is that of a portal. */
  readonly macAddress: string | null;
}

/**
 * Reads the address, and the login or the MAC address if there is one, from pasted text. Returns null when it
 * has no address.
 */
export function readPastedText(text: string): PastedSubscription | null {
  // The text may have been copied from an e-mail's HTML source.
  const plain = withWholeLink(text.replaceAll('&amp;', '&'));
  const link = extractFirstLink(plain) ?? BARE_ADDRESS.exec(plain)?.[0];
  if (!link) return null;
  const login = parseXtreamLink(link);
  if (login) return { link, login, macAddress: null };
  const [macAddress] = MAC_ADDRESS.exec(LIST_LINK.test(link) ? plain.replace(link, ' ') : plain) ?? [];
  if (macAddress) return { link, login: null, macAddress };
  const labelled = (label: RegExp) =>
    new RegExp(`(?:^|[^\\p{L}])${label.source}\\s*[:=]\\s*(\\S+)`, 'iu').exec(plain.replace(link, ' '))?.[1];
  const [username, password] = [labelled(LABELS.username), labelled(LABELS.password)];
  const isWhole = username !== undefined && password !== undefined;
  const labelledLogin = isWhole ? { baseUrl: normalizeUrl(link), username, password } : null;
  return { link, login: labelledLogin, macAddress: null };
}

/** Returns the first unused name: "My playlist", "My playlist 2" … */
export function freePlaylistName(wanted: string, playlists: readonly { name: string }[]) {
  const taken = new Set(playlists.map(({ name }) => name.trim().toLowerCase()));
  let name = wanted;
  for (let number = 2; taken.has(name.toLowerCase()); number++) name = `${wanted} ${number}`;
  return name;
}
