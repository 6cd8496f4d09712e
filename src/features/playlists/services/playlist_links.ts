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
export const withWholeLink = (text: string) => text.replace(BROKEN_LINK, '$1$2');

/** Finds the first link in a message, without trailing punctuation. */
export const extractFirstLink = (text: string) => linksIn(withWholeLink(text))[0] ?? null;
export const linksIn = (text: string) =>
  (text.match(/https?:\/\/[^\s<>"]+/gi) ?? []).map((link) => link.replace(/[.,;:!?)\]}»'’*]+$/, ''));

/** Returns the first unused name: "My playlist", "My playlist 2" … */
export function freePlaylistName(wanted: string, playlists: readonly { name: string }[]) {
  const taken = new Set(playlists.map(({ name }) => name.trim().toLowerCase()));
  let name = wanted;
  for (let number = 2; taken.has(name.toLowerCase()); number++) name = `${wanted} ${number}`;
  return name;
}
